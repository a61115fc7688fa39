/**
 * A link target from data, when it leads to a web page or into this client; else undefined, so that no
 * "javascript:" or app link from data ever opens, and no foreign host ("//host") that looks like an own path.
 * An own page comes back as its path, for the router. Whoever has no page of its own names an origin.
 */
export function safeLink(target: string | null | undefined, own = location.origin): string | undefined {
  const text = target?.trim() ?? ''
  if (!/^(\/(?![/\\])|https?:)/i.test(text)) return undefined
  try {
    const url = new URL(text, own)
    if (url.origin !== own) return url.href
    return url.pathname.startsWith('//') ? undefined : url.pathname + url.search + url.hash
  } catch {
    return undefined
  }
}

/** For a form's field: an address that leads nowhere is refused before it is kept. */
export const ADDRESS_RULE = {
  validator: (_rule: unknown, address: string) => !address.trim() || !!safeLink(address),
  message: '请填写 http、https 地址或以 / 开头的站内路径',
  trigger: 'blur',
}

/** A picture address as a style value, such as `backgroundImage`; nothing in it can end the value. */
export const cssUrl = (address: string | null | undefined): string =>
  address ? `url("${address.replace(/[\n\r\f]/g, '').replace(/["\\]/g, '\\$&')}")` : 'none'
