const FULL_NAME = "trim(first_name || ' ' || last_name)"
const SAME_NAME = `OVER (PARTITION BY trim(plain_name(${FULL_NAME})))`

/** For a query of accounts: the user name of those whose full name another of its accounts has too. */
export const NAMESAKE_LOGIN = `iif(min(login) ${SAME_NAME} <> max(login) ${SAME_NAME}, login, NULL)`

/** For a query of classes or groups: the name of each, with the detail where another of its rows has that name too. */
export const tellApart = (name: string, detail: string) =>
  `${name} || iif(count(*) OVER (PARTITION BY trim(plain_name(${name}))) > 1, ' (' || ${detail} || ')', '')`

/** A table for queries: the staff by the names that tell them apart at the school. */
export const COLLEAGUES = `colleague AS (
  SELECT id, ${FULL_NAME} || coalesce(' (' || ${NAMESAKE_LOGIN} || ')', '') AS name FROM account WHERE type = 'STAFF')`
