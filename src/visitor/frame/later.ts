/*
 * What the frame fetches once the first page stands, in one go. Phones wait for every kilobyte that
 * `EcH5Shell` imports directly before they show anything.
 */
export { default as CartButton } from './CartButton.vue'
export { default as PlaceWeather } from './weather/PlaceWeather.vue'
export { leadBack } from './leadBack'
export { fetchOffered, fetchThemes } from './serviceSkins'
export { default as SidePanel } from './SidePanel.vue'
export { default as WelcomeMarquee } from './WelcomeMarquee.vue'
