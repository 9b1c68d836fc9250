/** Why the server can't start, for its operator. A fault of the program itself keeps its trace. */
export function explainFailure(error: unknown, { port, data }: { port?: string; data?: string }): unknown {
  if (!(error instanceof Error)) return error
  const { code = '', syscall } = error as NodeJS.ErrnoException
  // Comes before the question for syscall: a port in use fails in listen too, and would get the
  // general answer.
  if (code === 'EADDRINUSE') return `Port ${port} is in use. Name another one with --port.`
  if (code === 'ERR_SOCKET_BAD_PORT') return '--port takes a number up to 65535.'
  if (syscall === 'listen') return `The server can't listen on port ${port} (${code}). Name another one with --port.`
  // Matches only how the code begins, so that longer ones such as SQLITE_IOERR_WRITE count too.
  if (syscall === 'mkdir' || /^SQLITE_(READONLY|CANTOPEN|FULL|IOERR)/.test(code)) {
    return `The server can't write its data into ${data} (${code}). Look at the folder's owner and at the free space, or name another one with --data.`
  }
  if (/^SQLITE_(CORRUPT|NOTADB)/.test(code)) {
    return `The school's data in ${data} are damaged (${code}). Keep that folder aside, and put a backup in its place.`
  }
  // Only a plain Error is cut down to its message. A TypeError has another constructor and stays
  // whole.
  return error.constructor === Error ? error.message : error
}
