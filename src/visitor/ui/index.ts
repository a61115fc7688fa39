/*
 * The visitor app's own pieces. Visitors come over mobile networks, so nothing here, and nothing that
 * a visitor screen imports, may bring the consoles' control kit: no `<el-…>`, no `@/core/ui/message`,
 * no `@element-plus/icons-vue`. Data comes through `useLoad`, calls that change
 * something through `attempt`.
 *
 * A screen's pieces stand side by side in its template, without a box around them: the frame spaces
 * them, scrolls them, and leaves room for the cart button. Another path is a new screen, also when only
 * the number in it differs; another query is not: a screen that reads its query watches it.
 *
 *     <PageBar title="收货地址" />
 *     <GuestPanel v-if="!auth.isLogin">登录后管理收货地址</GuestPanel>
 *     <Loading v-else :load>
 *       <Card v-for="address in addresses" :key="address.addressId">…</Card>
 *       <Empty v-if="!addresses.length" icon="Location">还没有收货地址</Empty>
 *     </Loading>
 *     <BottomBar><Button main @click="adding = true">新增收货地址</Button></BottomBar>
 *     <AddressDialog v-if="adding" @reload="reload" @closed="adding = false" />
 *
 * What lies over a screen opens by itself and says when it is `closed`: `FormDialog` with `Field`s and
 * `useProblems` for a form, `Dialog` for anything else, with `sheet` for choices within the thumb's reach.
 * Four of them need no place in the template, of which `askText` and `showPictures` have files of their own:
 *
 *     if (!(await ask('确定删除该地址吗？'))) return
 *     await inform('租赁预约成功（单号 HF27030900001）')  // stays until it is read
 *     askText({ title: '编辑昵称', label: '昵称', text: nickname, submit: rename })
 *     <button v-for="(photo, i) in photos" @click="showPictures(photos, i)">
 *
 * A passing word is a `toast`, never one about money that somebody may miss: `usePaymentNotice` tells that.
 * What is on or off at once is a `Switch`: `<Switch v-model="usePoint">积分抵扣</Switch>`.
 *
 * Colours are the skin's: `--ec-primary` for marks, `--ec-primary-dark` for words and buttons,
 * `--ec-primary-50` and `-100` for soft grounds, `--ec-header-bg` with `--ec-on-bg` for a hero,
 * `--ec-brand-bg`, `--ec-accent`, `--ec-radius`. Greys and states come from `core/ui/tokens.css`.
 * Text has 15 px, input 16; what is tapped has 44. The phone panel is not the window: `%` instead of
 * `vw`. Only `transform` and `opacity` move.
 */
export { ask, inform, showDialog } from './ask'
export { attempt } from '@/core/use/failure'
export { default as BottomBar } from './BottomBar.vue'
export { default as Button } from './Button.vue'
export { default as Card } from './Card.vue'
export { default as Dialog } from './Dialog.vue'
export { default as Empty } from './Empty.vue'
export { default as Failure } from './Failure.vue'
export { default as Field } from './Field.vue'
export { default as FormDialog } from './FormDialog.vue'
export { default as GuestPanel } from './GuestPanel.vue'
export { default as Icon } from './Icon.vue'
export { iconNamed, type IconName } from './icons'
export { useLoad } from '@/core/use/load'
export { default as Loading, type Load } from './Loading.vue'
export { isDialogOpen } from './modal'
export { default as PageBar } from './PageBar.vue'
export { default as Picture } from './Picture.vue'
export { useProblems, type Problems } from './problems'
export { default as Stepper } from './Stepper.vue'
export { default as Switch } from './Switch.vue'
export { default as Tabs } from './Tabs.vue'
export { default as Tag } from './Tag.vue'
export { default as Tick } from './Tick.vue'
export { toast, type ToastTone } from './toast'
export { useWayBack } from './wayBack'
