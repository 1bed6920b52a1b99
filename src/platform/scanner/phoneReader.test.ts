// @vitest-environment happy-dom
import { BarcodeScanner } from '@capacitor-mlkit/barcode-scanning'
import { beforeEach, expect, test, vi } from 'vitest'
import { createReader } from './phoneReader'

// Only the QR format is given: the reader's table holds undefined for the others, which does no
// harm while the tests ask for 'qr' alone.
vi.mock('@capacitor-mlkit/barcode-scanning', () => ({
  BarcodeFormat: { QrCode: 'QR_CODE' },
  BarcodeScanner: {
    addListener: vi.fn(),
    startScan: vi.fn(),
    stopScan: vi.fn(),
    removeAllListeners: vi.fn(),
    checkPermissions: vi.fn(),
  },
}))

const scanner = vi.mocked(BarcodeScanner)
const video = document.createElement('video')
const isClear = () => document.documentElement.classList.contains('camera-behind')

// This forgets calls but keeps what a mock was told to return, so a test that depends on the
// outcome of `startScan` sets its own.
beforeEach(() => void vi.clearAllMocks())

test('the page lets the camera through while it scans', async () => {
  const found = vi.fn()
  const reader = await createReader(['qr'])
  await reader.start(video, found)
  expect(isClear()).toBe(true)
  // The listener that the reader gave the plugin; calling it plays the part of the camera.
  const tell = scanner.addListener.mock.lastCall![1] as unknown as (event: object) => void
  // A code without any text must not reach `found`, which is why only one call is expected below.
  tell({ barcodes: [{ rawValue: '', displayValue: '' }] })
  tell({ barcodes: [{ rawValue: 'PL-1' }] })
  expect(found.mock.calls).toEqual([[['PL-1']]])
  await reader.stop()
  expect(isClear()).toBe(false)
})

test('a scanner that is left while the phone asks for the camera does not go on in secret', async () => {
  let allow = () => {}
  // The scan stays pending, like an open permission question, until `allow` is called.
  scanner.startScan.mockReturnValue(new Promise((resolve) => (allow = resolve)))
  const reader = await createReader(['qr'])
  const started = reader.start(video, vi.fn())
  await reader.stop()
  // The `stop` above has called it once already; only a second call, after the permission, proves
  // that the late camera is ended.
  scanner.stopScan.mockClear()
  allow()
  await started
  expect(scanner.stopScan).toHaveBeenCalled()
  expect(isClear()).toBe(false)
})

// The plugin fails alike in both rows; the permission alone decides which error the caller gets.
test.each([
  ['denied', { name: 'NotAllowedError' }],
  ['granted', { message: 'The camera is in use' }],
] as const)('a camera that does not start while its permission is %s', async (camera, error) => {
  scanner.startScan.mockRejectedValue(new Error('The camera is in use'))
  scanner.checkPermissions.mockResolvedValue({ camera })
  const reader = await createReader(['qr'])
  await expect(reader.start(video, vi.fn())).rejects.toMatchObject(error)
  expect(isClear()).toBe(false)
})
