import 'vue-router'
import type { RouteComponent, RouteRecordRaw } from 'vue-router'
import type { Permission } from '@/core/records/permissions'
import type { RouteConsole } from '@/core/session/consoles'

declare module 'vue-router' {
  interface RouteMeta {
    /** Opens without sign-in. */
    public?: boolean
    console?: RouteConsole
    /** The first part of the document's title. The frames of the consoles show it as well. */
    title?: string
    /**
     * For machines without a user, such as the kiosk: signs in again when the session has ended, and resolves to
     * whether it succeeded. Such a page never goes to the login page.
     */
    signIn?: () => Promise<boolean>
    /** The permission that the page needs. Of a list, any one is enough. */
    perm?: Permission | Permission[]
  }
}

type Screen = () => Promise<RouteComponent | { default: RouteComponent }>

/** A route with its title, its screen (loaded on first use) and its permission. */
export const page = (
  path: string,
  name: string,
  title: string,
  component: Screen,
  perm?: Permission | Permission[],
): RouteRecordRaw => ({ path, name, component, meta: perm ? { title, perm } : { title } })

/**
 * Returns `page` for the routes of one console, with the name made of console and path: `product/list` of `ec-admin` is
 * `ec-admin-product-list`, like the folder of its screen. Parameters, as in `product/:id`, are left out of the name.
 */
export const pagesOf =
  (console: string) =>
  (path: string, title: string, component: Screen, perm?: Permission | Permission[]): RouteRecordRaw => {
    const parts = path.split('/').filter((part) => !part.startsWith(':'))
    return page(path, [console, ...parts].join('-'), title, component, perm)
  }

/** Sets the console of a route without a frame. Other routes get it from their frame's route. */
export const inConsole = (console: RouteConsole, route: RouteRecordRaw): RouteRecordRaw => ({
  ...route,
  meta: { ...route.meta, console },
})

/** Makes a route open without sign-in. */
export const withoutSignIn = (route: RouteRecordRaw): RouteRecordRaw => ({
  ...route,
  meta: { ...route.meta, public: true },
})

/** For the page of a machine that signs in by itself; see `signIn` above. */
export const withMachineSignIn = (signIn: () => Promise<boolean>, route: RouteRecordRaw): RouteRecordRaw => ({
  ...route,
  meta: { ...route.meta, signIn },
})
