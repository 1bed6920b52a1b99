/** Signs the local backend's update packages. Good for nothing else: a real build brings its own public key. */
const x = 'sPz0lJYqmsbfIrsbjgdjTcyKWvRjtVI04twNFw2HNHc'
const y = 'tk7BGfioAwdtjus5A_bWCDi0HhgrP7aWOhGqVphK8kk'

/** What `VITE_PACKAGE_PUBLIC_KEY` holds while the app talks to the local backend. */
export const packagePublicKey = JSON.stringify({ kty: 'EC', crv: 'P-256', x, y })
export const packagePrivateKey = { kty: 'EC', crv: 'P-256', x, y, d: '6Kg5bBKu_YEkDz3uNPNZUszjadtoQohPV_6oN0Rpyac' }
