import Capacitor
import UIKit

/// Tells how often the clipboard has changed. That asks the user nothing; reading what another app has copied does.
@objc(PelluClipboardPlugin)
public class PelluClipboardPlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "PelluClipboardPlugin"
    public let jsName = "PelluClipboard"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "changeCount", returnType: CAPPluginReturnPromise)
    ]

    @objc func changeCount(_ call: CAPPluginCall) {
        call.resolve(["count": UIPasteboard.general.changeCount])
    }
}
