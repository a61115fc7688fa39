// Lets one "npm start", or one "npm run dev", run in a folder: a second one could not serve, but would first build
// anew what the other serves, and print passwords that sign nobody in. Vite notes its servers in these files.
import { readdirSync, readFileSync } from 'node:fs'

const command = process.argv[2]
const script = { preview: 'npm start', dev: 'npm run dev' }[command]
const notes = `${process.env.VITE_CACHE_DIR || 'node_modules/.vite'}/lock`

/** Where the server answers; nothing for one that has ended without a word, whose number another process may have. */
async function addressIn(file) {
  try {
    const { pid, urls, ...server } = JSON.parse(readFileSync(`${notes}/${file}`, 'utf8'))
    const address = server.command === command && process.kill(pid, 0) && urls.local[0]
    return address && (await fetch(address, { signal: AbortSignal.timeout(5000) })) && address
  } catch {
    return undefined
  }
}

let files = []
try {
  files = readdirSync(notes)
} catch {
  // Nothing has run here yet.
}
const address = (await Promise.all(files.map(addressIn))).find(Boolean)
if (address) {
  console.log(`${script} 已在这个文件夹里运行：${address}（要再开一个，请另建一份克隆）`)
  process.exitCode = 1
}
