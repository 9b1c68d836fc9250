import { parentPort, workerData } from 'node:worker_threads'

/**
 * A thread's program: one user who asks the server something small again and again. Told to report, it answers with the
 * longest wait since the last report.
 */

const { url, cookie }: { url: string; cookie: string } = workerData
let slowest = 0
let isAsked = false
parentPort!.on('message', () => {
  isAsked = true
})
for (;;) {
  const start = performance.now()
  await (await fetch(`${url}/fundara/login/user`, { method: 'POST', headers: { Cookie: cookie } })).text()
  slowest = Math.max(slowest, performance.now() - start)
  if (!isAsked) continue
  parentPort!.postMessage(slowest)
  slowest = 0
  isAsked = false
}
