import type { HomeModule, HomeModuleWrite } from '@/core/records/ec/appearance'

type ModuleForm = Omit<HomeModule, 'id' | 'status'>

/** Without a module, returns the form for a new one. */
export const formOf = (module?: Partial<HomeModule>): ModuleForm => ({
  moduleKey: module?.moduleKey ?? '',
  moduleName: module?.moduleName ?? '',
  icon: module?.icon ?? 'Grid',
  iconColor: module?.iconColor ?? '#2f6bff',
  sortOrder: module?.sortOrder ?? 999,
  jumpType: module?.jumpType ?? 'CATEGORY',
  jumpTarget: module?.jumpTarget ?? '',
  categoryCode: module?.categoryCode ?? '',
  ownerType: module?.ownerType ?? 'PLATFORM',
  priceControl: module?.priceControl ?? 'PLATFORM',
  remark: module?.remark ?? '',
})

export const writeOf = (form: ModuleForm, id?: number): HomeModuleWrite => ({
  ...form,
  id,
  moduleKey: form.moduleKey || undefined,
  jumpTarget: form.jumpTarget || undefined,
  categoryCode: form.categoryCode || undefined,
  remark: form.remark || undefined,
})

/** Clears the target of the previous jump type. PAGE and URL share a field, so a change between them clears nothing. */
export function dropOldTarget(form: ModuleForm): void {
  if (form.jumpType !== 'CATEGORY') form.categoryCode = ''
  if (form.jumpType !== 'PAGE' && form.jumpType !== 'URL') form.jumpTarget = ''
}
