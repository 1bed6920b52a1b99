import { platformName } from '@/platform/device'

const blue = '#629bf0'
const white = '#FFFFFF'
const ink = '#191919'

/** How the carrier service draws its own sign-in page. Names, and numbers as texts, are the service's. */
export function oneTapPageSettings() {
  const isIos = platformName() === 'ios'
  return {
    setPrivacyAlertIsNeedShow: true,
    setStatusBarStyle: '1',
    setNavHidden: 'false',
    setLogoHidden: 'false',
    setSloganHidden: 'false',
    setSwitchHidden: 'true',
    setCheckboxHidden: 'false',
    setBackgroundUi: { backgroundColor: white },
    setNavUi: {
      bgColor: white,
      text: '一键登录',
      textColor: ink,
      textSize: '17',
      returnImgHidden: 'false',
      returnImgPath: '',
      returnImgWidth: '44',
      returnImgHeight: '44',
    },
    setLogoUi: { imgPath: 'static/images/logo/102x102.png', top: '88', width: '88', height: '88' },
    setNumberUi: { textColor: ink, textSize: '26', top: '196' },
    setLoginBtnUi: {
      text: '本机号码一键登录',
      textColor: white,
      textSize: '16',
      color: '#629bf1',
      imgPath: '',
      top: '260',
      width: '311',
      height: '48',
    },
    setSloganUi: { text: '由运营商提供认证服务', textColor: '#969799', textSize: '12', top: '324' },
    setCheckBoxUi: {
      defaultChecked: 'true',
      width: '16',
      checkBoxPostion: isIos ? 'VerticalCenter' : 'top',
      top: isIos ? 0 : 2,
    },
    setPrivacyUi: {
      beforeText: '已阅读并同意',
      endText: '',
      baseColor: '#5a5a5a',
      protocolColor: blue,
      operatorColor: blue,
      textSize: '12',
      vendorPrivacyPrefix: '《',
      vendorPrivacySuffix: '》',
      bottom: '48',
      marginLR: '24',
      alignment: '0',
      expandAuthPageCheckedScope: true,
    },
    setWebNavUi: { bgColor: white, textColor: ink, textSize: '17', returnImgPath: '' },
    setPrivacyAlertUi: {
      needAutoLogin: true,
      left: '24',
      top: '0',
      radius: ['12', '12', '12', '12'],
      width: '327',
      height: '320',
      alpha: 1,
      backgroundColor: white,
    },
    setPrivacyAlertMaskUi: { needShow: true, tapMaskClosed: true, color: '#000000', alpha: 0.45 },
    setPrivacyAlertTitleUi: {
      backgroundColor: white,
      text: '服务条款与隐私说明',
      textSize: '17',
      textColor: ink,
      alignment: '1',
    },
    setPrivacyAlertCloseUi: { needShow: true, width: '28', height: '28' },
    setPrivacyAlertContentUi: {
      backgroundColor: white,
      textSize: '14',
      alignment: '0',
      baseColor: '#5a5a5a',
      protocolColor: blue,
      privacyAlertOperatorColor: blue,
      privacyAlertBeforeText: '请阅读并同意',
      privacyAlertEndText: '',
    },
    setPrivacyAlertConfirmUi: {
      width: '279',
      height: '44',
      text: '同意并继续',
      color: '#629bf1',
      textColor: white,
      textSize: '16',
    },
    widgets: [],
    privacyAlertWidgets: [],
  }
}
