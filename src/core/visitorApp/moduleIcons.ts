import { frameIcons } from './frameIcons'

/** The icons for the modules on the visitors' home page, as SVG paths. The console offers them in this order. */
export const moduleIcons = {
  Ticket: 'M4 7h16v3.2a1.9 1.9 0 0 0 0 3.6V17H4v-3.2a1.9 1.9 0 0 0 0-3.6zM14 7v2M14 11v2M14 15v2',
  Calendar: 'M4 6h16v14H4zM4 10.5h16M8 3.5V8M16 3.5V8',
  Guide: 'M12 3v18M12 5h6l2.5 2L18 9h-6M12 11H6l-2.5 2L6 15h6',
  User: frameIcons.User,
  House: 'M4 11l8-7 8 7v9H4zM10 20v-6h4v6',
  Present:
    'M4 9h16v4H4zM5.5 13v7h13v-7M12 9v11M12 9C9 9 7.5 7.8 7.5 6.3c0-2.2 3.3-2.4 4.5 2.7 1.2-5.1 4.5-4.9 4.5-2.7C16.5 7.8 15 9 12 9',
  Dish: 'M3 17h18M4.5 17a7.5 7.5 0 0 1 15 0M12 9.5V7M6 20h12',
  Avatar: 'M9 3.5l3 4.5 3-4.5 6 4-2 5-2.5-1V20.5h-9V11.5l-2.5 1-2-5zM12 8l2.5 12M8 14.5h8',
  Sunny:
    'M12 8a4 4 0 1 0 0 8 4 4 0 0 0 0-8M12 2.5v2M12 19.5v2M2.5 12h2M19.5 12h2M5.3 5.3l1.4 1.4M17.3 17.3l1.4 1.4M5.3 18.7l1.4-1.4M17.3 6.7l1.4-1.4',
  Reading: 'M12 6c-2-1.5-5-2-8-2v14c3 0 6 .5 8 2 2-1.5 5-2 8-2V4c-3 0-6 .5-8 2zM12 6v14',
  MapLocation: 'M9 4L4 6v14l5-2 6 2 5-2V4l-5 2zM9 4v14M15 6v14',
  Ship: 'M4 14l8-3 8 3-2.5 6h-11zM7 12.8V7.5h10v5.3M12 7.5v-4',
  Fish: 'M3 12c3.5-5 10-5.5 14-1l4-3v8l-4-3c-4 4.5-10.5 4-14-1zM7.5 11.5h.01',
  Basketball:
    'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18M3 12h18M12 3v18M5.8 5.5c3.2 4 3.2 9 0 13M18.2 5.5c-3.2 4-3.2 9 0 13',
  Trophy: 'M7 4h10v6a5 5 0 0 1-10 0zM7 6H4c0 3 1 4.5 3.5 5M17 6h3c0 3-1 4.5-3.5 5M12 15v5M8 20h8',
  Flag: 'M6 21V4M6 5h12l-3 4 3 4H6',
  Museum: 'M3 9l9-5 9 5zM6.5 9v8M10.2 9v8M13.8 9v8M17.5 9v8M4 17h16M3 20h18',
  Camera: 'M4 8h4l1.5-3h5L16 8h4v11H4zM12 10a3.2 3.2 0 1 0 0 6.4 3.2 3.2 0 0 0 0-6.4',
  Star: 'M12 3.5l2.6 5.4 5.9.8-4.3 4.1 1 5.9-5.2-2.8-5.2 2.8 1-5.9-4.3-4.1 5.9-.8z',
  Gift: 'M4 9h16v11H4zM12 9v11M4 13.5h16M8.5 4.5L12 9l3.5-4.5',
  Coffee: frameIcons.CoffeeCup,
  Van: 'M5 17.5H3V6h11v11.5H9M14 10h4l3 3.5v4h-2M15 17.5h-1M7 15.5a2 2 0 1 0 0 4 2 2 0 0 0 0-4M17 15.5a2 2 0 1 0 0 4 2 2 0 0 0 0-4',
  Grid: 'M4 4h6v6H4zM14 4h6v6h-6zM4 14h6v6H4zM14 14h6v6h-6z',
  Compass: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18M15.5 8.5l-2 5-5 2 2-5z',
}
