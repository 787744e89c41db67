import { beforeEach } from 'vitest'
import { useConfig } from '@/core/config'
import clientConfig from '../../public/config/ClientConfig.json'

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
  useConfig(clientConfig, 'https://www.example.test/')
})
