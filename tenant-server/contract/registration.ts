/** What the sign-up pages and the school's server say to each other. */

export const REGISTRATION_REFUSALS = {
  off: 'error.register.off',
  nameTaken: 'user.username.already.taken',
  emailTaken: 'error.email.duplicate',
  studentEmailTaken: 'student.register.email.already.used',
  badEmail: 'error.email.emailNotValid',
  unknownCode: 'student.register.invalid.classcode',
  closedClass: 'student.register.not.configured',
  captcha: 'error.register.captcha',
  recaptcha: 'error.register.recaptcha',
  alreadyActive: 'security.login.userAlreadyActive',
  badLink: 'error.register.bad.link',
  notActivated: 'error.login.not.activated',
} as const

export const SIGN_UP_LIMITS = { name: 50, shortestUserName: 3, userName: 50, email: 254 }

/** Mails with tips, which a consent names by either of the two. */
export const EMAIL_TIPS = { id: '818e531481f74851a54ef9dc94dfff77', code: 'EMAILTIPS' }
