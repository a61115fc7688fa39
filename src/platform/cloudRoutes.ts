/*
 * Lists the pages of the cloud area, each with its path, title, view and menu permission code.
 */
import { pagesOf } from '@/core/routes'

const page = pagesOf('cloud')

/**
 * Each view is imported inside a function, so building this list loads none of them. The accounts
 * page at the end takes its view from `admin-users` and has a `menu:system` code, unlike the
 * others.
 */
export const routes = [
  page('ops', '运营中心', () => import('./cloud-ops/Ops.vue'), 'menu:cloud:ops'),
  page('tenant', '租户管理', () => import('./cloud-tenant/Tenants.vue'), 'menu:cloud:tenant'),
  page('module', '模块订购', () => import('./cloud-module/Modules.vue'), 'menu:cloud:module'),
  page('billing', '结算单', () => import('./cloud-billing/Billing.vue'), 'menu:cloud:billing'),
  page(
    'ec/overview',
    '电商运营大屏',
    () => import('./cloud-ec-overview/Overview.vue'),
    'menu:cloud:ec:overview',
  ),
  page('ec/package', '套餐管理', () => import('./cloud-ec-package/Package.vue'), 'menu:cloud:ec:package'),
  page(
    'ec/billing',
    '电商续费与结算',
    () => import('./cloud-ec-billing/Billing.vue'),
    'menu:cloud:ec:billing',
  ),
  page('role', '角色与权限', () => import('./cloud-role/Roles.vue'), 'menu:cloud:role'),
  page('users', '账号分配', () => import('./admin-users/Users.vue'), 'menu:system:user'),
]
