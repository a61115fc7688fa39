/*
 * Runs the start script against a real preview server: it must give way while the server lives,
 * and not after it has died.
 */
import { spawn, spawnSync } from 'node:child_process'
import { expect, test } from '@playwright/test'

test('a second start in one folder prints the address of the first one, and ends', async () => {
  const env = {
    ...process.env,
    VITE_CACHE_DIR: test.info().outputPath('cache'),
    NO_COLOR: '1',
    FORCE_COLOR: undefined,
  }
  const startAgain = () => spawnSync(process.execPath, ['scripts/alone.mjs', 'preview'], { env })
  expect(startAgain().status).toBe(0)

  const server = spawn(process.execPath, ['node_modules/vite/bin/vite.js', 'preview', '--port', '0'], { env })
  // The port is chosen by the system, so the address is read from the output.
  const address = await new Promise<string>((resolve) => {
    server.stdout.on('data', (text) => {
      const match = String(text).match(/http:\/\/localhost:\d+/)
      if (match) resolve(match[0])
    })
  })
  // Retried, because the first server may print its address before others can detect it.
  await expect(() => {
    const { status, stdout } = startAgain()
    expect(String(stdout)).toContain(`npm start 已在这个文件夹里运行：${address}`)
    expect(status).toBe(1)
  }).toPass()

  server.kill('SIGKILL') // Its lock file stays behind.
  await new Promise((resolve) => server.on('exit', resolve))
  expect(startAgain().status).toBe(0)
})
