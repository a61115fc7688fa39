import { inConsole, open, page, signsIn } from '@/core/routes'

/** These fill the screen: gate, checker, handheld and kiosk have no frame. */
export const routes = [
  inConsole(
    'gate',
    page('/gate', 'gate', '核验终端', () => import('./gate/Verify.vue')),
  ),
  inConsole(
    'checker',
    page('/checker', 'checker', '检票终端', () => import('./checker/Checker.vue')),
  ),
  inConsole(
    'handheld',
    page('/handheld', 'handheld', '手持机售检票', () => import('./handheld/Handheld.vue')),
  ),
  signsIn(
    () => import('./kiosk/account').then(({ signInAgain }) => signInAgain()),
    open(page('/kiosk', 'kiosk', '自助售票机', () => import('./kiosk/Kiosk.vue'))),
  ),
]
