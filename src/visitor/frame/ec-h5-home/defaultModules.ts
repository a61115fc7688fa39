/*
 * Holds the built-in services of the home page, built by two helpers: one for entries that open a
 * fixed page, one for entries that open a product category.
 */
import type { ServiceModule } from '@/visitor/shared/modules/destination'

/** Shown on a first visit until the scenic area's list has loaded, and if that list is empty. */
export const DEFAULT_HOME_MODULES: ServiceModule[] = [
  page('ticket', '门票预约', 'Ticket', '/ec/h5/ticket'),
  page('guide', '导游预约', 'User', '/ec/h5/tour-guide'),
  page('show', '演出预约', 'Calendar', '/ec/h5/show'),
  page('transit', '交通预约', 'Guide', '/ec/h5/transit'),
  category('hotel', '酒店民宿', 'House', 'HOTEL'),
  category('handicraft', '非遗文创', 'Present', 'HANDICRAFT'),
  category('food', '餐饮美食', 'Dish', 'FOOD'),
  page('hanfu', '汉服租赁', 'Avatar', '/ec/h5/hanfu'),
  category('camp', '露营烧烤', 'Sunny', 'CAMP'),
  category('script', '剧本杀', 'Reading', 'SCRIPT'),
]

/**
 * A function declaration, because the list above calls it while the module loads, when a constant
 * defined here would not be initialised yet.
 */
function page(moduleKey: string, moduleName: string, icon: string, jumpTarget: string): ServiceModule {
  return { moduleKey, moduleName, icon, jumpType: 'PAGE', jumpTarget }
}

/**
 * Carries a category code instead of a target: the entry for food has FOOD, which ends up as
 * `code` in the address of the category page.
 */
function category(moduleKey: string, moduleName: string, icon: string, categoryCode: string): ServiceModule {
  return { moduleKey, moduleName, icon, jumpType: 'CATEGORY', categoryCode }
}
