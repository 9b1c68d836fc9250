/** Keys of what the shell's pages keep in their common local storage. */
export const STORAGE = {
  /** The record that signs in without the password; kept only in protected form. */
  USER_CREDENTIALS: 'user-credentials',
  SELECTED_TENANT: 'selected-tenant',
  LAST_USED_TENANTS: 'last-used-tenants',
  REMEMBER_ME: 'remember-me',
  USER_LOGIN_ID: 'user-login-id',
  REMEMBER_HTTP_NAME: 'remember-http-name',
  HTTP_NAME: 'http-name',
  DO_NOT_ASK_END_SESSION: 'do-not-ask-end-session',
  FIRST_RUN_DATE: 'first-run-date',
} as const

export const MAX_LAST_TENANTS = 3
