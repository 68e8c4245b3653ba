export { type TabPage, TabPages } from './TabPages'
