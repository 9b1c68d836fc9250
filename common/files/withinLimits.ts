/** Has a program end by itself after so many seconds of work, or with so many kilobytes, where the system can be told so. */
export function withinLimits(command: string[], { work, memory }: { work: number; memory: number }): string[] {
  if (process.platform === 'win32') return command
  return ['/bin/sh', '-c', `ulimit -d ${memory}; ulimit -t ${work}; exec "$@"`, 'sh', ...command]
}
