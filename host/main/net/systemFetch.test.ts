import { createServer } from 'node:http'
import { type AddressInfo, connect } from 'node:net'
import { expect, onTestFinished, test, vi } from 'vitest'
import { systemFetch } from './systemFetch.ts'

test('a school that only the proxy can reach is asked by way of it', async () => {
  const asked: string[] = []
  const server = createServer((request, answer) => answer.end(`welcome to ${request.headers.host}`))
  server.on('connect', ({ url }, client) => {
    asked.push(String(url))
    client.write('HTTP/1.1 200 OK\r\n\r\n')
    client.pipe(connect(port, '127.0.0.1')).pipe(client)
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo
  onTestFinished(() => {
    server.closeAllConnections()
    server.close()
  })
  vi.stubEnv('http_proxy', `http://127.0.0.1:${port}`)
  expect(await (await systemFetch('http://school.example/fundara', {})).text()).toBe('welcome to school.example')
  expect(asked).toEqual(['school.example:80'])
})
