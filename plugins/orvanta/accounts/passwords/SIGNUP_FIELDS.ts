/** The names of the fields in the sign-up forms. */
export const SIGNUP_FIELDS = Object.freeze({
  CLASSCODE: 'classCode',
  EMAIL: 'email',
  FIRSTNAME: 'firstName',
  LASTNAME: 'lastName',
  USERNAME: 'username',
  PASSWORD: 'password',
  CONFIRMPASSWORD: 'confirmpassword',
  LEGAL: 'legal',
  EMAILCONSENT: 'emailconsent',
})
