/*
 * Parts of the frame that load after the first page is shown, in one request. `EcH5Shell` must not import
 * them directly: everything it imports delays the first page on a slow phone.
 */
export { default as CartButton } from './CartButton.vue'
export { default as PlaceWeather } from './weather/PlaceWeather.vue'
export { resumePayment } from './resumePayment'
export { fetchOfferedSkins, fetchThemedSkins } from './serviceSkins'
export { default as SidePanel } from './SidePanel.vue'
export { default as WelcomeMarquee } from './WelcomeMarquee.vue'
