// Installs the packages when they are missing or older than the lock file, so that
// "npm start" and "npm test" are enough on a fresh machine.
import { execSync } from 'node:child_process'
import { existsSync, statSync } from 'node:fs'

const installed = 'node_modules/.package-lock.json'
const upToDate = existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs
// Hides the warnings of packages that ask for a newer Node version than they need.
if (!upToDate) execSync('npm ci --loglevel error', { stdio: 'inherit' })
