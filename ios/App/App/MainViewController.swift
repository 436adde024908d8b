import Capacitor
import UIKit

class MainViewController: CAPBridgeViewController {
    override func capacitorDidLoad() {
        bridge?.registerPluginInstance(PagePrinter())
    }
}

/// Takes the place of the package's plugin "Printer", which lays out the page outside the main thread: that may end the app.
@objc(PagePrinter)
class PagePrinter: CAPPlugin, CAPBridgedPlugin {
    let identifier = "PagePrinter"
    let jsName = "Printer"
    let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "print", returnType: CAPPluginReturnPromise)
    ]

    @objc func print(_ call: CAPPluginCall) {
        let name = call.getString("name") ?? ""
        let content = call.getString("content") ?? ""
        DispatchQueue.main.async {
            let info = UIPrintInfo(dictionary: nil)
            info.jobName = name
            info.orientation = .landscape
            let formatter = UIMarkupTextPrintFormatter(markupText: content)
            formatter.perPageContentInsets = UIEdgeInsets(top: 36, left: 36, bottom: 36, right: 36)
            let controller = UIPrintInteractionController.shared
            controller.printInfo = info
            controller.printFormatter = formatter
            controller.present(animated: true, completionHandler: nil)
            call.resolve()
        }
    }
}
