import { inConsole, withoutSignIn, page, withMachineSignIn } from '@/core/routes'

/** These pages fill the whole screen: they have no frame with a menu. */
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
  withMachineSignIn(
    () => import('./kiosk/account').then(({ signInAgain }) => signInAgain()),
    withoutSignIn(page('/kiosk', 'kiosk', '自助售票机', () => import('./kiosk/Kiosk.vue'))),
  ),
]
