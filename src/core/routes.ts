import 'vue-router'
import type { RouteComponent, RouteRecordRaw } from 'vue-router'
import type { RouteConsole } from '@/core/session/consoles'

declare module 'vue-router' {
  interface RouteMeta {
    /** Opens without sign-in. */
    public?: boolean
    console?: RouteConsole
    /** The first part of the document's title; frames show it too. */
    title?: string
    /**
     * How a machine without a user signs in anew when its session has ended; says whether it could. Its page is
     * never led to the login page.
     */
    signIn?: () => Promise<boolean>
    /** One permission code, or a list of which any one suffices. */
    perm?: string | string[]
  }
}

type Screen = () => Promise<RouteComponent | { default: RouteComponent }>

/** A line of a route table: path, name, title, the screen (fetched on first use) and its permission. */
export const page = (
  path: string,
  name: string,
  title: string,
  component: Screen,
  perm?: string | string[],
): RouteRecordRaw => ({ path, name, component, meta: perm ? { title, perm } : { title } })

/**
 * The same for a console's table, whose routes are named after their paths: `product/list` of `ec-admin` is
 * `ec-admin-product-list`, as the folder of its screen. What varies, as in `product/:id`, is no part of a name.
 */
export const pagesOf =
  (console: string) =>
  (path: string, title: string, component: Screen, perm?: string | string[]): RouteRecordRaw => {
    const parts = path.split('/').filter((part) => !part.startsWith(':'))
    return page(path, [console, ...parts].join('-'), title, component, perm)
  }

/** Adds the console to a route that stands under no frame. */
export const inConsole = (console: RouteConsole, route: RouteRecordRaw): RouteRecordRaw => ({
  ...route,
  meta: { ...route.meta, console },
})

/** Opens a route without sign-in. */
export const open = (route: RouteRecordRaw): RouteRecordRaw => ({
  ...route,
  meta: { ...route.meta, public: true },
})

/** For the page of a machine without a user, which signs in by itself. */
export const signsIn = (signIn: () => Promise<boolean>, route: RouteRecordRaw): RouteRecordRaw => ({
  ...route,
  meta: { ...route.meta, signIn },
})
