/*
 * Runs before the application, and adds functions that the old browsers of the terminals lack. The build
 * doesn't convert this file, so it can only use ES5.
 */
;(function () {
  // If the browser can't run the application, the page stays empty.
  addEventListener('load', function () {
    var app = document.getElementById('app')
    if (!app.firstChild) app.textContent = '页面没有打开。请升级浏览器，或检查网络后刷新。'
  })

  function add(owner, name, value) {
    if (owner && !owner[name]) {
      Object.defineProperty(owner, name, { value: value, writable: true, configurable: true })
    }
  }

  add(Object, 'hasOwn', function (object, key) {
    return Object.prototype.hasOwnProperty.call(object, key)
  })

  function at(index) {
    var position = Math.trunc(index) || 0
    return this[position < 0 ? this.length + position : position]
  }
  add(Array.prototype, 'at', at)
  add(Object.getPrototypeOf(Uint8Array.prototype), 'at', at)
  add(String.prototype, 'at', function (index) {
    return at.call(String(this), index)
  })

  add(String.prototype, 'replaceAll', function (found, other) {
    var all = found instanceof RegExp ? found : RegExp(found.replace(/\W/g, '\\$&'), 'g')
    return this.replace(all, other)
  })

  add(Array.prototype, 'findLastIndex', function (test, self) {
    for (var i = this.length - 1; i >= 0; i--) if (test.call(self, this[i], i, this)) return i
    return -1
  })
  add(Array.prototype, 'findLast', function (test, self) {
    return this[this.findLastIndex(test, self)]
  })

  add(Array.prototype, 'toSorted', function (compare) {
    return Array.from(this).sort(compare)
  })
  add(Array.prototype, 'toReversed', function () {
    return Array.from(this).reverse()
  })
  add(Array.prototype, 'toSpliced', function () {
    var copy = Array.from(this)
    copy.splice.apply(copy, arguments)
    return copy
  })
  add(Array.prototype, 'with', function (index, value) {
    var copy = Array.from(this)
    var position = Math.trunc(index) || 0
    if (position < 0) position += copy.length
    if (position < 0 || position >= copy.length) throw new RangeError('Invalid index : ' + index)
    copy[position] = value
    return copy
  })

  // Copies the values of forms and records. Others, such as files, are returned as they are.
  add(window, 'structuredClone', function clone(value) {
    if (Array.isArray(value)) return value.map(clone)
    if (value instanceof Date) return new Date(value)
    if (Object.prototype.toString.call(value) !== '[object Object]') return value
    return Object.keys(value).reduce(function (copy, key) {
      copy[key] = clone(value[key])
      return copy
    }, {})
  })

  add(window.AbortSignal, 'timeout', function (milliseconds) {
    var controller = new AbortController()
    setTimeout(function () {
      controller.abort()
    }, milliseconds)
    return controller.signal
  })
})()
