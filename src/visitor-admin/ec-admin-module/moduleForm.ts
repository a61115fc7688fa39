import type { HomeModule, HomeModuleWrite } from '@/core/records/ec/appearance'

/** A module as the dialog edits it. */
type ModuleForm = Omit<HomeModule, 'id' | 'status'>

const NEW_MODULE: ModuleForm = {
  moduleKey: '',
  moduleName: '',
  icon: 'Grid',
  iconColor: '#2f6bff',
  sortOrder: 999,
  jumpType: 'CATEGORY',
  jumpTarget: '',
  categoryCode: '',
  ownerType: 'PLATFORM',
  priceControl: 'PLATFORM',
  remark: '',
}

/** Without a module the form is one for a new module. */
export const formOf = (module?: Partial<HomeModule>): ModuleForm =>
  Object.fromEntries(
    Object.entries(NEW_MODULE).map(([name, usual]) => [name, module?.[name as keyof ModuleForm] ?? usual]),
  ) as ModuleForm

export const writeOf = (form: ModuleForm, id?: number): HomeModuleWrite => ({
  ...form,
  id,
  moduleKey: form.moduleKey || undefined,
  jumpTarget: form.jumpTarget || undefined,
  categoryCode: form.categoryCode || undefined,
  remark: form.remark || undefined,
})

/** A target means nothing to another kind of jump; only a path may turn out to be an address. */
export function dropOldTarget(form: ModuleForm): void {
  if (form.jumpType !== 'CATEGORY') form.categoryCode = ''
  if (form.jumpType !== 'PAGE' && form.jumpType !== 'URL') form.jumpTarget = ''
}
