/**
 * Gives the minified icon bundle the types of the package's main entry.
 */
declare module '@element-plus/icons-vue/dist/index.min.js' {
  export * from '@element-plus/icons-vue'
}
