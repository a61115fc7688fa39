/**
 * Checks a link that comes from data. Returns a path for a page of this client, the address of any other web
 * page, and undefined for everything else, such as "javascript:" or "//host", which looks like a path but opens
 * another site. Code that runs outside a browser has to pass `origin`.
 */
export function safeLink(target: string | null | undefined, origin = location.origin): string | undefined {
  const text = target?.trim() ?? ''
  if (!/^(\/(?![/\\])|https?:)/i.test(text)) return undefined
  try {
    const url = new URL(text, origin)
    if (url.origin !== origin) return url.href
    return url.pathname.startsWith('//') ? undefined : url.pathname + url.search + url.hash
  } catch {
    return undefined
  }
}

/** Form rule for link fields: empty, or a link that `safeLink` accepts. */
export const ADDRESS_RULE = {
  validator: (_rule: unknown, address: string) => !address.trim() || !!safeLink(address),
  message: '请填写 http、https 地址或以 / 开头的站内路径',
  trigger: 'blur',
}

/**
 * A picture address as a CSS value, for example for `backgroundImage`. Escaped, so that it can't add other
 * styles.
 */
export const cssUrl = (address: string | null | undefined): string =>
  address ? `url("${address.replace(/[\n\r\f]/g, '').replace(/["\\]/g, '\\$&')}")` : 'none'
