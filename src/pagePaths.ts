/** Pages that code without a view has to know by their path. */
export const homePage = '/pages/home/index'
export const oneTapSignInPage = '/pages/login/index'
export const phoneSignInPage = '/pages/login/MobileLogin'

export const tabPages = [homePage, '/pages/group/index', '/pages/message/index', '/pages/profile/index']
