import { authNotifierProvider } from '@/core/session/auth'
import { pageStackProvider } from '@/ui/pages'
import { useNotifier, usePart } from '@/ui/state'
import styles from './navigation.module.css'
import { selectedTab, tabsFor } from './tabs'

export function NavigationBar({ path }: { path: string }) {
  const stack = useNotifier(pageStackProvider)
  const tabs = tabsFor(usePart(authNotifierProvider, state => state.user))
  const selected = selectedTab(tabs, path)
  return (
    <nav className={styles.bar} aria-label="Menu utama">
      {tabs.map(tab => (
        <button
          key={tab.path}
          type="button"
          aria-current={tab === selected ? 'page' : undefined}
          onClick={() => void stack.go(tab.path)}
        >
          <span className={styles.indicator}>{tab === selected ? tab.selectedIcon : tab.icon}</span>
          {tab.label}
        </button>
      ))}
    </nav>
  )
}
