/** The icons of the visitor app's frame, as SVG paths. The first page needs no others, so they have a separate file. */
export const frameIcons = {
  Location: 'M12 21s7-6.2 7-11.5a7 7 0 0 0-14 0C5 14.8 12 21 12 21zM12 7a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5',
  ShoppingCart:
    'M3 4h2.5l2.3 11h10l2-8H6.3M9 18.5a1 1 0 1 0 0 2 1 1 0 0 0 0-2M16.5 18.5a1 1 0 1 0 0 2 1 1 0 0 0 0-2',
  Shop: 'M4.5 11.5V20h15v-8.5M3 9l2-5h14l2 5a3 3 0 0 1-6 0 3 3 0 0 1-6 0 3 3 0 0 1-6 0zM10 20v-5h4v5',
  CoffeeCup: 'M5 9h12v6a5 5 0 0 1-5 5h-2a5 5 0 0 1-5-5zM17 10.5h1.5a2.5 2.5 0 0 1 0 5H17M8.5 3v3M13 3v3',
  Microphone: 'M12 3a3 3 0 0 0-3 3v5a3 3 0 0 0 6 0V6a3 3 0 0 0-3-3M5.5 11a6.5 6.5 0 0 0 13 0M12 17.5V21',
  CreditCard: 'M3 6h18v12H3zM3 10h18M6.5 14.5h4',
  User: 'M12 4a4 4 0 1 0 0 8 4 4 0 0 0 0-8M4 20c.8-4 4-5.5 8-5.5s7.2 1.5 8 5.5',
}
