/*
 * Components that the kiosk loads together, right after its start screen. The page stays open for weeks, and a new
 * deployment removes the files of the old version.
 */
export { default as FaultDialog } from '../agent/FaultDialog.vue'
export { default as AccountDialog } from './AccountDialog.vue'
export { default as MediaDialog } from './MediaDialog.vue'
export { default as Pickup } from './Pickup.vue'
export { default as Purchase } from './Purchase.vue'
