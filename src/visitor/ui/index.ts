/*
 * The components of the visitor app. They, and all that a visitor screen imports, must not import Element
 * Plus, which is too large for mobile networks: no `<el-…>`, no `@/core/ui/message`, no
 * `@element-plus/icons-vue`. Load data with `useLoad`, and send changes with `attempt`.
 *
 * Put the components of a screen side by side into its template, without an element around them. The frame
 * adds the space between them, scrolls them, and leaves room for the cart button. Each path creates a new
 * screen, also when only a parameter differs. A change of the query doesn't, so a screen that reads its query
 * must watch it.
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
 * Dialogs are shown with `v-if`, and emit `closed`. For a form, use `FormDialog` with `Field`s and
 * `useProblems`; for anything else, `Dialog`, with `sheet` for a list of choices. Four functions open a
 * dialog that is in no template. Import `askText` and `showPictures` from their own files:
 *
 *     if (!(await ask('确定删除该地址吗？'))) return
 *     await showNotice('租赁预约成功（单号 HF27030900001）')  // stays until it is confirmed
 *     askText({ title: '编辑昵称', label: '昵称', text: nickname, submit: rename })
 *     <button v-for="(photo, i) in photos" @click="showPictures(photos, i)">
 *
 * Short messages are shown with `toast`. If money may be missing, use `usePaymentNotice`: a toast is easily
 * overlooked. A setting that takes effect at once is a `Switch`: `<Switch v-model="usePoint">积分抵扣</Switch>`.
 *
 * Styles: colours come from the skin: `--ec-primary` for icons, `--ec-primary-dark` for text and buttons,
 * `--ec-primary-50` and `-100` for light backgrounds, `--ec-header-bg` with `--ec-on-bg` for a large header,
 * and `--ec-brand-bg`, `--ec-accent`, `--ec-radius`. Greys and status colours are in `core/ui/tokens.css`.
 * Text is 15 px high, fields have 16 px, and clickable elements are at least 44 px high. Use `%` in place of
 * `vw`, because the phone panel can be smaller than the window. Animate only `transform` and `opacity`.
 */
export { ask, showNotice, showDialog } from './ask'
export { attempt } from '@/core/use/failure'
export { default as BottomBar } from './BottomBar.vue'
export { default as Button } from './Button.vue'
export { default as Card } from './Card.vue'
export { default as Checkbox } from './Checkbox.vue'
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
export { toast, type ToastTone } from './toast'
export { useGoBack } from './goBack'
