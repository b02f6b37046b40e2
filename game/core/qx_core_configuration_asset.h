// The library's own settings.
#pragma once
#include "game/core/build_configuration.h"

namespace Ostrel {

// The low memory settings are held by value, so they can be read through a const reference from
// the start. The two platform assets are made only when first asked for, which is why their
// getters aren't const.
class QXCoreConfigurationAsset : public SystemConfigurationAsset {
    TYPE(QXCoreConfigurationAsset)
public:
    struct LowMemoryConfiguration {
        bool Enabled() const { return m_enabled; }
        const std::string& BreadcrumbMessage() const { return m_breadcrumbMessage; } // empty: none
        float MinimumLogIntervalSeconds() const { return m_minimumLogIntervalSeconds; }
        bool LogBreadcrumbMessageAsWarning() const { return m_logBreadcrumbMessageAsWarning; } // nobody asks for it
        bool TriggerResourcesUnloadAssets() const { return m_triggerResourcesUnloadAssets; }

        // These defaults hold for whatever the authored data leaves alone: reports on, with a
        // message, at most one log line in 5 seconds.
        bool m_enabled = true;
        std::string m_breadcrumbMessage = "Low Memory Warning";
        float m_minimumLogIntervalSeconds = 5;
        bool m_logBreadcrumbMessageAsWarning = true, m_triggerResourcesUnloadAssets = true;
    };

    void Validate() const override {}
    const LowMemoryConfiguration& LowMemoryConfig() const { return m_lowMemoryConfiguration; }
    // Never none: with the defaults when nothing was authored.
    const Asset<AndroidConfigurationAsset>& AndroidConfig() { return OrNew(m_gradleConfigurationAsset); }
    const Asset<iOSConfigurationAsset>& iOSConfig() { return OrNew(m_iOSConfigurationAsset); }

private:
    // Takes the member by reference, so an asset made here is stored in it and later calls hand
    // out that same one. The returned reference is to the member itself and must not outlive this
    // configuration.
    template<class T> static const Asset<T>& OrNew(Asset<T>& asset)
    {
        if (!asset) asset = Asset<T>::Make();
        return asset;
    }
    LowMemoryConfiguration m_lowMemoryConfiguration;
    Asset<AndroidConfigurationAsset> m_gradleConfigurationAsset;
    Asset<iOSConfigurationAsset> m_iOSConfigurationAsset;
};
RECORD(QXCoreConfigurationAsset::LowMemoryConfiguration, m_enabled, m_breadcrumbMessage, m_minimumLogIntervalSeconds,
       m_logBreadcrumbMessageAsWarning, m_triggerResourcesUnloadAssets)

} // namespace Ostrel
