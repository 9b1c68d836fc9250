import { authService } from '#renderer-process/services/authService.ts'
import { rememberedLogin } from '#renderer-process/services/rememberedLogin.ts'
import { tenantService } from '#renderer-process/services/tenantService.ts'
import { userService } from '#renderer-process/services/userService.ts'
import { FileSystemUtils } from '#renderer-process/utils/FileSystemUtils.ts'

/** The shell's services as its pages use them, for scenarios to call. */
Object.assign(globalThis, {
  services: { authService, FileSystemUtils, rememberedLogin, tenantService, userService },
})
