import { beforeEach, expect, test, vi } from 'vitest'
import { broadcast } from '@/core/broadcast'
import { notices } from '@/core/notices'
import { usePage } from '@/core/page'
import { runPage } from '@/testing/runPage'
import { showEyeProtectAlert } from './eyeProtectAlert'

const pass = (seconds: number) => vi.advanceTimersByTime(seconds * 1000)
const reminders = () => notices.alerts.length

beforeEach(() => {
  vi.useFakeTimers()
  notices.alerts = []
  localStorage.setItem('isShowEyeProtect', 'true')
  localStorage.setItem('access_token', 'token')
  const { leave } = runPage(() => showEyeProtectAlert(usePage()))
  return () => {
    leave()
    vi.useRealTimers()
  }
})

test('a rest is due after half an hour, and again half an hour after the reminder was read', () => {
  pass(1800)
  expect(reminders()).toBe(0)
  pass(1)
  expect(reminders()).toBe(1)
  pass(4000)
  expect(reminders()).toBe(1)
  notices.alerts = []
  pass(1800)
  expect(reminders()).toBe(0)
  pass(1)
  expect(reminders()).toBe(1)
})

test('whoever signs in or turns the reminder on begins anew; without it nothing comes', () => {
  pass(1700)
  broadcast('showEyeProtectAlert')
  pass(1800)
  expect(reminders()).toBe(0)
  localStorage.removeItem('isShowEyeProtect')
  pass(10)
  expect(reminders()).toBe(0)
})

test('a night away from the app is a rest', () => {
  pass(1700)
  vi.spyOn(document, 'hidden', 'get').mockReturnValueOnce(true)
  vi.setSystemTime(Date.now() + 10 * 3_600_000)
  pass(1800)
  expect(reminders()).toBe(0)
})
