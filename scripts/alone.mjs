// Allows one "npm start", and one "npm run dev", per folder. A second one would rebuild the files that the first one
// serves, and print passwords that don't work. Vite stores its running servers in these lock files.
import { readdirSync, readFileSync } from 'node:fs'

const command = process.argv[2]
const script = { preview: 'npm start', dev: 'npm run dev' }[command]
const lockFolder = `${process.env.VITE_CACHE_DIR || 'node_modules/.vite'}/lock`

/** The address of a running server with this command. Undefined if it has crashed and only its lock file is left. */
async function runningAddress(file) {
  try {
    const lock = JSON.parse(readFileSync(`${lockFolder}/${file}`, 'utf8'))
    if (lock.command !== command) return undefined
    process.kill(lock.pid, 0) // Sends no signal, but throws if there is no such process.
    const address = lock.urls.local[0]
    // Another process may have this id now, so the server must also respond.
    await fetch(address, { signal: AbortSignal.timeout(5000) })
    return address
  } catch {
    return undefined
  }
}

let files = []
try {
  files = readdirSync(lockFolder)
} catch {
  // No server has run here yet.
}
const address = (await Promise.all(files.map(runningAddress))).find(Boolean)
if (address) {
  console.log(`${script} 已在这个文件夹里运行：${address}（要再开一个，请另建一份克隆）`)
  process.exitCode = 1
}
