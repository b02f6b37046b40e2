// What the answers of the game's server cost.
#include "benchmarks/figures.h"
#include "game/vaz/server_dispatch_friends.h"
#include "tests/engine/game_loop.h"

namespace Krell {
namespace {

using namespace benchmarks;
using namespace VJVazTypes;

void ReadFriends(benchmark::State& state)
{
    GameLoop loop;
    auto& friends = SceneObject::Create("friends").Add<ServerDispatchFriends>();
    UpdateFriendsResponse answer{0, std::vector<ActiveFriend>()};
    for (int i = 0; i < 500; ++i) {
        answer.ActiveFriends->push_back({1000 + i, "facebook " + ToText(i), "game center " + ToText(i), 0});
        WQPluginSocial::Friends->push_back(
            {WQSocialNetworkType::Facebook, "facebook " + ToText(i * 2), "Somebody", {}});
    }
    auto text = QXVazJSONSerializer::Encode(ToObject(answer));
    for (auto _ : state) {
        auto read = FromObject<UpdateFriendsResponse>(*QXVazJSONSerializer::DecodeMap(std::string_view(text)));
        friends.PopulateActiveInactiveFriendsList(*read->ActiveFriends);
    }
    if (friends.InactiveFriends().size() != 250) state.SkipWithError("the lists are wrong");
    Limit(state, 3e6);
}
BENCHMARK(ReadFriends)->Name("reading 500 friends from the server");

} // namespace
} // namespace Krell
