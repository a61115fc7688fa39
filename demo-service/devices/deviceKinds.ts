/** What people call by one name, whichever types the registry has for it. */
export const DEVICE_KINDS: Record<string, { name: string; types: string[] }> = {
  gate: { name: '闸机', types: ['gate', 'tripod', 'flap', 'swing', 'simple_gate'] },
  kiosk: { name: '自助机', types: ['main_kiosk', 'kiosk', 'self'] },
  handheld: { name: '手持机', types: ['handheld'] },
  pc: { name: '售票电脑', types: ['pc'] },
}
