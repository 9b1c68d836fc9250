/*
 * Passes a notification on to the shell as a title and one message text, in which a subtitle, if
 * there is one, takes the first line.
 */
import type { Shell } from '../shell.ts'

export interface Notification {
  title: string
  subtitle?: string
  message: string
}

/** Tells the teacher on the desktop what has happened. */
export class NotificationService {
  private readonly shell: Pick<Shell, 'system'>

  constructor(shell: Pick<Shell, 'system'>) {
    this.shell = shell
  }

  notify({ title, subtitle, message }: Notification): void {
    this.shell.system.notify({ title, message: subtitle ? `${subtitle}\n${message}` : message })
  }
}
