/** The page's own user token in a session, once it has joined one as a learner. */
export const SessionUserToken: { userToken?: string } = {}
