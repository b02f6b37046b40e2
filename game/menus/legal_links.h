// LegalLinks: a page's buttons that open the legal documents, one at a time.
#pragma once
#include "game/platform/compliance/legal_plugin.h"
#include "game/ui/parts.h"

namespace Krell {

class LegalLinks {
public:
    void Open(ComplianceManager::LegalDocumentType type, const Ref<SceneObject>& noConnectionHint)
    {
        if (std::exchange(*m_isOpening, true)) return; // a second press would open it twice
        LungeLegalPlugin::OpenLegalDocument(type, [isOpening = m_isOpening, noConnectionHint](bool isOpen) {
            *isOpening = false;
            if (!isOpen) SafeSetActive(noConnectionHint, true);
        });
    }

private:
    std::shared_ptr<bool> m_isOpening = std::make_shared<bool>(false); // the answer may outlive the page
};

} // namespace Krell
