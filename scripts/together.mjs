// Runs scripts of package.json side by side: node scripts/together.mjs types lint
// The output of each is printed when it ends, that of failed ones at the end.
import { spawn } from 'node:child_process'

const start = Date.now()
const failed = []

function run(name) {
  const child = spawn('npm', ['run', '--silent', name], { stdio: ['ignore', 'pipe', 'pipe'] })
  let output = ''
  for (const stream of [child.stdout, child.stderr])
    stream.setEncoding('utf8').on('data', (text) => (output += text))
  return new Promise((resolve) =>
    child.on('close', (code) => {
      const seconds = Math.round((Date.now() - start) / 1000)
      if (code) failed.push({ name, output })
      console.log(code ? `✘ ${name} (${seconds} s)` : `✓ ${name} (${seconds} s)\n${output}`)
      resolve()
    }),
  )
}

await Promise.all(process.argv.slice(2).map(run))
for (const { name, output } of failed) console.log(`\n✘ ${name}\n${output}`)
if (failed.length) console.log(`Failed: ${failed.map(({ name }) => name).join(', ')}`)
process.exitCode = failed.length ? 1 : 0
