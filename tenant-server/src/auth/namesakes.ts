const SAME_NAME = "OVER (PARTITION BY lower(trim(first_name || ' ' || last_name)))"

/** For a query of accounts: the user name of those whose full name another of its accounts has too. */
export const NAMESAKE_LOGIN = `iif(min(login) ${SAME_NAME} <> max(login) ${SAME_NAME}, login, NULL)`
