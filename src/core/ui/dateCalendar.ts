/** The calendar that a date picker opens. It has a separate file, because `datePicker.ts` loads it later. */
export { ElDatePickerPanel as default } from 'element-plus'
