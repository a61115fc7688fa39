/*
 * Merges the icons of the frame and of the modules with those listed here into one object, from
 * which both the type of valid names and the lookup are derived. The spreads come first, so an
 * icon here replaces an imported one of the same name. Code that knows its icon uses an `IconName`
 * and is checked by the compiler. A name that comes from data is only a string, and has to pass
 * through `iconNamed`, which turns it into an `IconName` or falls back. Tiny segments such as
 * `h.01` draw the dots.
 */
import { frameIcons } from '@/core/visitorApp/frameIcons'
import { moduleIcons } from '@/core/visitorApp/moduleIcons'

/*
 * SVG paths by name, drawn as strokes on a field of 24 by 24. The names match those in the service's data ("Ticket",
 * "Dish"). The consoles' icon package is not used here, because it would load the icons of all pages.
 */
export const icons = {
  ...frameIcons,
  ...moduleIcons,
  ArrowLeft: 'M15 5l-7 7 7 7',
  ArrowRight: 'M9 5l7 7-7 7',
  ArrowDown: 'M5 9l7 7 7-7',
  Close: 'M6 6l12 12M18 6L6 18',
  Plus: 'M12 5v14M5 12h14',
  Minus: 'M5 12h14',
  Check: 'M5 12.5l4.5 4.5L19 7.5',
  More: 'M4 12a1 1 0 1 0 2 0 1 1 0 1 0-2 0M11 12a1 1 0 1 0 2 0 1 1 0 1 0-2 0M18 12a1 1 0 1 0 2 0 1 1 0 1 0-2 0',
  Search: 'M11 4a7 7 0 1 0 0 14 7 7 0 0 0 0-14M20 20l-4-4',
  Warning: 'M12 4L2.8 20h18.4zM12 10v4M12 17h.01',
  Info: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18M12 11v5M12 8h.01',
  Clock: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18M12 7.5V12l3 2',
  Edit: 'M4 20l1-4L16 5l3 3L8 19zM14 7l3 3',
  Delete: 'M5 7h14M9 7V4h6v3M7 7l1 13h8l1-13M10.5 11v5M13.5 11v5',
  Setting: 'M4 7h9M17 7h3M15 5v4M4 17h3M11 17h9M9 15v4',
  Headset:
    'M5 15v-3a7 7 0 0 1 14 0v3M5 13.5h3V19H6.5A1.5 1.5 0 0 1 5 17.5zM19 13.5h-3V19h1.5a1.5 1.5 0 0 0 1.5-1.5z',
  Service: 'M12 4.5a7.5 7.5 0 0 0-7.5 7.5v4h3v-5M12 4.5a7.5 7.5 0 0 1 7.5 7.5v4h-3v-5M18 16c0 2.5-2 4-5 4',
  ToiletPaper:
    'M8 4a4 5 0 1 0 0 10 4 5 0 0 0 0-10M8 4h8a4 5 0 0 1 4 5v11h-8V9.5M8 8a1 1.2 0 1 0 0 2.4A1 1.2 0 0 0 8 8',
  FirstAidKit: 'M4 8h16v11H4zM9 8V5h6v3M12 10.8v5.4M9.3 13.5h5.4',
  Sugar: 'M12 7.5a4.5 4.5 0 1 0 0 9 4.5 4.5 0 0 0 0-9M8.5 9L4 6.5v4l3.5 1.5M15.5 15l4.5 2.5v-4L16.5 12',
  Lightning: 'M13 3L5.5 13.5H11L10 21l8-11h-5.5z',
  Lock: 'M5 11h14v9H5zM8 11V8a4 4 0 0 1 8 0v3',
  Copy: 'M9 9h11v11H9zM15 9V4H4v11h5',
  Eye: 'M2.5 12S6 6 12 6s9.5 6 9.5 6-3.5 6-9.5 6-9.5-6-9.5-6M12 9.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5',
  EyeClosed: 'M3 10c2 3 5.2 5 9 5s7-2 9-5M12 15v3.5M5.8 13.2L4 16M18.2 13.2L20 16',
  Phone:
    'M6 3.5h3l1.5 4.5-2 1.5c1 2.5 3 4.5 5.5 5.5l1.5-2 4.5 1.5v3c0 1.5-1.3 2.5-3 2.5C10 20 4 14 4 7c0-1.7.7-3.5 2-3.5',
  Send: 'M4 11.5L20 4l-5 16-4-7z M11 13l9-9',
  Pause: 'M9 6v12M15 6v12',
  Message: 'M4 5h16v11h-9l-4 4v-4H4zM8.5 10.5h.01M12 10.5h.01M15.5 10.5h.01',
  Document: 'M6 3h9l4 4v14H6zM9 11h7M9 15h7',
  List: 'M8 6h12M8 12h12M8 18h12M4 6h.01M4 12h.01M4 18h.01',
  Picture: 'M4 5h16v14H4zM4 16.5l5-5 4 4 2.5-2.5 4.5 4M15 9h.01',
  Postcard: 'M3 6h18v13H3zM12.5 9v7M15.5 9.5h2.5v3h-2.5zM6 10h4M6 14h4',
  Goods: 'M5 8h14l1 12H4zM8.5 8V7a3.5 3.5 0 0 1 7 0v1',
  Coupon: 'M3 6h18v4a2 2 0 0 0 0 4v4H3v-4a2 2 0 0 0 0-4zM9.5 9v6M14 10h3M14 14h3',
  Wallet: 'M4 7h16v13H4zM4 7l11-3.5V7M20 11.5h-4.5a2 2 0 0 0 0 4H20',
  Heart: 'M12 20S4 15 4 9.3A4.3 4.3 0 0 1 12 7a4.3 4.3 0 0 1 8 2.3C20 15 12 20 12 20z',
  Food: 'M3.5 11h17a8.5 8.5 0 0 1-17 0zM8 19.5h8M9 8V4.5M12.5 8V3.5M16 8V5',
  Brush: 'M9.5 13.5L18 4l2 2-9.5 8.5M9.5 13.5a3 3 0 0 0-4.5 2.5c0 2-1 3-2 3.5 4 1 8.5 0 8-4z',
  Trend: 'M3.5 17l6-6 4 4 7-8M15 7h5.5v5.5',
  Medal: 'M12 10a5 5 0 1 0 0 10 5 5 0 0 0 0-10M8.5 11L5 4h4.5L12 9l2.5-5H19l-3.5 7',
  Bicycle:
    'M6 13a4 4 0 1 0 0 8 4 4 0 0 0 0-8M18 13a4 4 0 1 0 0 8 4 4 0 0 0 0-8M6 17l3.5-8H15l3 8M9.5 9l4 8 2-6M8 9h3M14 5.5h2.5',
  Plane: 'M21 3L3 10.5l6.5 3L12 20.5zM21 3L9.5 13.5',
}

/**
 * Derived from the object, so a new path above is a valid name at once. Don't annotate `icons` as
 * a record of strings: this type would then accept any string, and misspelt names would compile.
 * The default `Grid` isn't in the list above, so one of the two imported sets has to keep it.
 * `iconNamed` checks own keys only, so a name such as "toString" gets the fallback too.
 */
export type IconName = keyof typeof icons

/** The icon for a name from the service's data, or `otherwise` if there is none. */
export const iconNamed = (name: string | undefined, otherwise: IconName = 'Grid'): IconName =>
  name && Object.hasOwn(icons, name) ? (name as IconName) : otherwise
