import { CommonPicker, datePickerProps, DEFAULT_FORMATS_DATEPICKER, ElDatePickerPanel } from 'element-plus'
import 'element-plus/es/components/date-picker/style/css'
import { defineComponent, h } from 'vue'

/**
 * The kit's date picker, made of its own parts, except that the calendar is drawn when it first opens. The
 * kit draws it with the page: up to 84 days for each field. Every `<el-date-picker>` is this one.
 */
export default defineComponent({
  name: 'DatePicker',
  props: datePickerProps,
  emits: ['update:modelValue'],
  setup(props, { emit, slots }) {
    let drawn = false

    return () =>
      h(
        CommonPicker,
        {
          ...props,
          format: props.format ?? DEFAULT_FORMATS_DATEPICKER[props.type],
          'onUpdate:modelValue': (value) => emit('update:modelValue', value),
        },
        {
          'range-separator': slots['range-separator'],
          default: (picker: { visible: boolean }) => {
            drawn ||= picker.visible
            return drawn && h(ElDatePickerPanel, { ...picker, disabled: props.disabled, border: false })
          },
        },
      )
  },
})
