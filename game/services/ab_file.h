// The file of an A/B test. The server puts each player into a group and tells at his login where the groups' files lie;
// ABFileUpdater fetches the one of his group, keeps it as it came, and hands its overrides to ABTesting. Without a
// connection the kept one serves. The kids' edition takes part in no test.
//
//     { "Shop_Offer": { "any name": { "component_type": "OfferTimer", "component_index": 0,
//         "m_hours": { "value": "12", "endTime": "24/12/2026 18:00", "expiredValue": "24" } } } }
//
// Enciphered with the settings "abKey" and "saveVector".
#pragma once
#include "engine/base/bytes.h"
#include "game/core/scene_singleton.h"
#include "game/services/ab_testing.h"

namespace Krell {

namespace ABFileParser {
// None when anything in it is wrong: a file counts as a whole or not at all.
ABTesting::Overrides ParseABTestFile(ByteView file);
std::vector<ABTesting::ABObject> ParseUnencryptedABTestFile(std::string_view text); // throws what is wrong
std::string DecryptABTest(ByteView file);                                           // empty when it can't be
Bytes EncryptABTest(std::string_view text);
} // namespace ABFileParser

class ABFileUpdater : public SceneSingleton<ABFileUpdater> {
    TYPE(ABFileUpdater)
public:
    static constexpr const char* FileName = "LocalABTest"; // in the persistent folder
    static inline Session<bool> IsUpToDate;                // fetched since the game was started

    Routine RequestFileFromServer(std::string address, std::string cohort); // nothing in the kids' edition

    void OnStart() override;
    void OnFrame() override;

private:
    Routine RequestFileFromServerInternal(std::string address, std::string cohort);
    void GetLocalABFile();
    static inline Session<std::optional<DateTime>> s_timeToUpdate; // when the next override expires
    Connection m_login;
};

} // namespace Krell
