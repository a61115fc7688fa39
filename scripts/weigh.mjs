// Measures how many compressed bytes a browser must load before the first page of a console is usable, and fails if a
// page is over its budget. It also fails if files import each other in a circle: a page that loads them in the wrong
// order would not start.
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'

const KB = 1024
/** KB that each further visitor page may add to the first one. */
const SCREEN_BUDGET = 30
/** For gate, checker, handheld and kiosk. Each is one page, on a slow machine. */
const TERMINAL_BUDGET = 200
const terminals = 'src/terminals/terminalRoutes.ts'
const visitorFrame = 'src/visitor/frame/EcH5Shell.vue'
const login = 'src/consoles/login/Login.vue'
const management = ['src/app/staff/admin.ts', 'src/consoles/admin/AdminLayout.vue']

const pages = [
  { name: '登录页', budget: 140, screens: [login] },
  {
    name: '管理后台的列表页',
    budget: 260,
    screens: [...management, 'src/ticketing/admin-ticket-type/TicketTypes.vue'],
  },
  {
    name: '首页看板，图表之前',
    budget: 260,
    screens: [...management, 'src/reporting/admin-dashboard/Dashboard.vue'],
  },
  {
    name: '首页看板，连同图表',
    budget: 440,
    screens: [...management, 'src/reporting/admin-dashboard/Dashboard.vue', 'src/core/ui/charts.ts'],
  },
  {
    name: '运营中心的运维大屏，图表之前',
    budget: 260,
    screens: [
      'src/app/staff/cloud.ts',
      'src/consoles/admin/AdminLayout.vue',
      'src/platform/cloud-ops/Ops.vue',
      'src/platform/cloud-ops/dashboard/OpsDashboard.vue',
    ],
  },
  {
    name: '领导驾驶舱，连同图表',
    budget: 440,
    screens: ['src/reporting/cockpitRoutes.ts', 'src/reporting/cockpit/Cockpit.vue', 'src/core/ui/charts.ts'],
  },
  {
    name: '售票工作台',
    budget: 260,
    screens: [
      'src/app/staff/seller.ts',
      'src/terminals/seller/WorkbenchLayout.vue',
      'src/terminals/seller-sell/Sell.vue',
    ],
  },
  {
    name: '电商中心的列表页',
    budget: 260,
    screens: [
      'src/app/staff/ecAdmin.ts',
      'src/consoles/ec-admin/EcAdminLayout.vue',
      'src/commerce/ec-admin-product-list/ProductList.vue',
    ],
  },
  {
    name: '商家工作台的列表页',
    budget: 260,
    screens: [
      'src/app/staff/ecMerchant.ts',
      'src/consoles/ec-merchant/EcMerchantLayout.vue',
      'src/commerce/ec-merchant-order/Orders.vue',
    ],
  },
  {
    name: '游客端首页',
    budget: 90,
    screens: [visitorFrame, 'src/visitor/frame/ec-h5-home/Home.vue'],
  },
]

const manifest = JSON.parse(readFileSync('node_modules/.manifest.json', 'utf8'))
const weightOf = (file) => gzipSync(readFileSync(`dist/${file}`), { level: 9 }).length

/** The files of a chunk, and of all chunks that it imports statically. */
function filesOf(name, seen = new Set()) {
  const chunk = manifest[name]
  if (!chunk) throw new Error(`${name} is not part of the build`)
  if (seen.has(chunk.file)) return seen
  seen.add(chunk.file)
  for (const style of chunk.css ?? []) seen.add(style)
  for (const imported of chunk.imports ?? []) filesOf(imported, seen)
  return seen
}

const withoutCircle = new Set()

/** The first circle of imports that starts from a chunk, if there is one. */
function circleBehind(name, path = []) {
  if (path.includes(name)) return [...path.slice(path.indexOf(name)), name]
  if (withoutCircle.has(name)) return undefined
  for (const imported of manifest[name].imports ?? []) {
    const circle = circleBehind(imported, [...path, name])
    if (circle) return circle
  }
  withoutCircle.add(name)
  return undefined
}

const circle = Object.keys(manifest).reduce((found, name) => found ?? circleBehind(name), undefined)
if (circle) console.log(`Files that import each other in a circle:\n  ${circle.join(' → ')}`)

const weigh = (files) => [...files].reduce((sum, file) => sum + weightOf(file), 0) / KB
let tooHeavy = false

function compare(weight, budget, name) {
  const warning = weight <= budget ? '' : '  ← over budget'
  if (warning) tooHeavy = true
  console.log(`${weight.toFixed(0).padStart(4)} KB of ${String(budget).padStart(3)}  ${name}${warning}`)
}

/** All files that load before the first of these screens is usable. */
function filesBefore(screens) {
  const files = new Set(['index.html', 'compat.js'])
  for (const chunk of ['index.html', ...screens]) filesOf(chunk, files)
  return files
}

for (const { name, budget, screens } of pages) compare(weigh(filesBefore(screens)), budget, name)
for (const name of manifest[terminals].dynamicImports.filter((path) => path.startsWith('src/terminals/'))) {
  compare(weigh(filesBefore([terminals, name])), TERMINAL_BUDGET, `终端：${name}`)
}

// All other pages of the visitor app. The heaviest is always printed, the others only if they are over the budget.
const frame = filesBefore([visitorFrame])
const otherPages = manifest['index.html'].dynamicImports
  .filter((name) => name.startsWith('src/visitor/') && name !== visitorFrame)
  .map((name) => ({ name, weight: weigh([...filesOf(name)].filter((file) => !frame.has(file))) }))
  .sort((a, b) => b.weight - a.weight)
for (const [index, { name, weight }] of otherPages.entries()) {
  if (index === 0 || weight > SCREEN_BUDGET) compare(weight, SCREEN_BUDGET, `游客端另开一页：${name}`)
}
process.exitCode = tooHeavy || circle ? 1 : 0
