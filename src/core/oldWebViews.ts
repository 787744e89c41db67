// Without the property Vue writes inert="false", and that still counts as inert.
if (!('inert' in HTMLElement.prototype))
  Object.defineProperty(HTMLElement.prototype, 'inert', {
    set(this: HTMLElement, value: unknown) {
      this.toggleAttribute('inert', Boolean(value))
    },
  })
