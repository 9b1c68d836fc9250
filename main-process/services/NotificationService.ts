import { join } from 'node:path'
import type { Shell } from '../shell.ts'

export interface Notification {
  title: string
  subtitle?: string
  message: string
}

/** Tells the teacher on the desktop what has happened, under the wheel's sign. */
export class NotificationService {
  private readonly shell: Pick<Shell, 'app' | 'system'>

  constructor(shell: Pick<Shell, 'app' | 'system'>) {
    this.shell = shell
  }

  notify({ title, subtitle, message }: Notification): void {
    const { app, system } = this.shell
    const text = subtitle ? `${subtitle}\n${message}` : message
    system.notify({ title, message: text, icon: join(app.info.paths.app, 'assets/ovp-wheel-logo.png') })
  }
}
