/** Device types that reports and dashboards show under one name. */
export const DEVICE_KINDS: Record<string, { name: string; types: string[] }> = {
  gate: { name: '闸机', types: ['gate', 'tripod', 'flap', 'swing', 'simple_gate'] },
  kiosk: { name: '自助机', types: ['main_kiosk', 'kiosk', 'self'] },
  handheld: { name: '手持机', types: ['handheld'] },
  pc: { name: '售票电脑', types: ['pc'] },
}
