import { nextTick, onScopeDispose, type Ref } from 'vue'
import { MOBILE_PATTERN } from '@/core/records/common'
import { message } from '@/core/ui/message'
import type { WindowCartLine } from '../shared/cart'
import { readIdCardInto, type HolderPlace } from '../shared/idCard'
import { isFullId, holderFault, holderField } from './checkout'

/** What the card reader types into a name, before it is taken back. */
const READER_KEY = /^(\d|x|shift)$/i
const lettersOf = (name: string) => name.replace(/[\dX]/gi, '').trim()

const isNameField = (target: EventTarget | null) =>
  target instanceof HTMLInputElement && /-name$/.test(target.id)

/** No card leads away from a phone number that is half typed. */
function isAtPhone(): boolean {
  const field = document.activeElement
  return (
    field instanceof HTMLInputElement &&
    field.placeholder === '手机号' &&
    !!field.value &&
    !MOBILE_PATTERN.test(field.value)
  )
}

/**
 * The ID cards that are read at the checkout. A look-up can take seconds, and nobody waits for it: whoever has
 * pressed anything since keeps the focus, and what they type.
 */
export function useHolderCards(lines: WindowCartLine[], open: Ref<boolean>, focusNext: () => void) {
  const certOf = ({ key, holder }: HolderPlace) => lines.find((line) => line.key === key)?.certs[holder]
  const fieldOf = (place: HolderPlace, part: 'name' | 'idNo') =>
    document.getElementById(holderField(place, part)) as HTMLInputElement | null

  /** To whose name or number somebody has gone: the next card is theirs, also in place of another one. */
  let chosen: HolderPlace | undefined
  /** Whether somebody stood there by then: whoever was typed in full since is not to be replaced. */
  let isToReplace = false
  /** What was pressed last since the last card was read: a key's name, or a click. */
  let pressed = ''
  /** Somebody pressed Enter on and on until a card came: the next one is still meant for what stood there before. */
  let isHasty = false

  function notePress(event: Event): void {
    const key = event instanceof KeyboardEvent ? event.key : event.type
    if (isNameField(event.target) && READER_KEY.test(key)) return
    pressed = key
    if (key !== 'Enter') isHasty = false
  }
  // The Enter of a scan doesn't come as far as this.
  const watch = new AbortController()
  for (const press of ['keydown', 'pointerdown', 'compositionstart'])
    document.addEventListener(press, notePress, { signal: watch.signal })
  onScopeDispose(() => watch.abort())

  const isNamed = (place: HolderPlace) => {
    const cert = certOf(place)
    return !!cert?.name.trim() && isFullId(cert.idNo)
  }

  let last = Promise.resolve()
  /** The numbers that wait for an answer. An impatient second reading of a card is the same one. */
  const lookedUp = new Set<string>()
  /** Whether the card that is being looked up will still change who stands there. */
  let isAwaited = () => false

  async function take(idNo: string, place: HolderPlace): Promise<void> {
    const nameOf = () => fieldOf(place, 'name')?.value ?? ''
    const before = { letters: lettersOf(nameOf()), idNo: certOf(place)?.idNo }
    const typedName = () => (lettersOf(nameOf()) === before.letters ? undefined : nameOf())
    // Who was typed by hand because the answer took too long stays.
    isAwaited = () => !isNamed(place) || certOf(place)?.idNo === before.idNo
    const isPresent = () => open.value
    const isWanted = () => isPresent() && isAwaited()
    const isRead = await readIdCardInto(place, idNo, { isPresent, isWanted, typedName })
    isAwaited = () => false
    if (!isRead) return
    if (chosen?.key === place.key && chosen.holder === place.holder) chosen = undefined
    if (!pressed) return focusNext()
    isHasty = pressed === 'Enter'
    await nextTick()
    // Who is about to type the number doesn't add theirs to the card's.
    const field = fieldOf(place, 'idNo')
    if (document.activeElement === field) field?.select()
  }

  return {
    choose(place?: HolderPlace): void {
      chosen = place
      isToReplace = !!place && isNamed(place)
    },
    /** What the page itself led to, nobody has chosen. */
    rest(): void {
      chosen = undefined
      pressed = ''
    },
    /**
     * Cards are looked up one after the other. One that comes while another is on its way belongs to the next holder
     * without a name, like one that nobody was chosen for.
     */
    read(idNo: string): void {
      if (lookedUp.has(idNo)) return
      const fixed = !lookedUp.size && chosen && (isToReplace || !isNamed(chosen)) ? chosen : undefined
      lookedUp.add(idNo)
      pressed = isAtPhone() ? 'phone' : ''
      last = last.then(async () => {
        const place = fixed ?? holderFault(lines)?.place
        if (place) await take(idNo, place)
        else if (open.value) message.info('没有待填写的游客；要更换证件，请先点选那位游客的姓名')
        lookedUp.delete(idNo)
      })
    },
    isAwaited: () => isAwaited(),
    /** For Enter in a holder's field. */
    goOn(): void {
      if (isHasty) isHasty = false
      else focusNext()
    },
  }
}
