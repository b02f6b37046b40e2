#include "game/profile/state/player_state_writer.h"
#include "engine/app/session.h"
#include "engine/log/guard.h"
#include "game/profile/state/player_state_manager.h"
#include "game/views/tutorial_view.h"

namespace Krell {

static Session<bool> s_active;

bool PlayerStateWriter::TransationActive() { return *s_active; }

static std::shared_ptr<PlayerState> CurrentProfile()
{
    auto profile = PlayerState::Instance();
    if (!profile) throw std::logic_error("There is no profile to change yet: wait for \"PlayerStateLoadComplete\"");
    return profile;
}

OpenPlayerState::OpenPlayerState() : m_view(CurrentProfile()) { s_active = true; }

PlayerStateWriter::PlayerStateWriter(std::string description) : m_description(std::move(description)) {}

PlayerStateWriter::~PlayerStateWriter()
{
    Guard("the closing of the profile writer \"" + m_description + "\"", [this] { Close(); });
}

void PlayerStateWriter::Close()
{
    if (std::exchange(m_closed, true)) return;
    struct Clear {
        ~Clear() { s_active = false; }
    } clear;
    TutorialView::Current().PostTelemetryEvents(*this);
    if (auto manager = PlayerStateManager::Instance()) manager->PostTransaction(*this);
}

NonCriticalPlayerStateWriter::~NonCriticalPlayerStateWriter() { s_active = false; }

void WithPlayerStateWriter(std::string description, const std::function<void(PlayerStateWriter&)>& body)
{
    PlayerStateWriter writer(std::move(description));
    body(writer); // a failure here is the one the caller has to hear of; the writer's end records what was changed
    writer.Close();
}

} // namespace Krell
