/*
 * Installs the simulated native app as soon as the page loads it.
 */
import { pretendShell } from './shell'

// Defaults give version code 1 and position 0, 0.
pretendShell()
