#include "game/views/friends_view.h"
#include "engine/base/text.h"

namespace Krell {

static Session<Ref<FriendsView>> s_friendsView;

FriendsView& FriendsView::Current()
{
    static struct NoFriends final : FriendsView {
    } s_none;
    FriendsView* current = s_friendsView->Get();
    return current ? *current : s_none;
}
void FriendsView::SetCurrent(Ref<FriendsView> friends) { s_friendsView = friends; }

static constexpr std::string_view kNames =
    "John Patricia Robert Jennifer Michael Elizabeth William Linda David Barbara Richard Susan Joseph "
    "Margaret Charles Jessica Thomas Sarah Christopher Dorothy Daniel Karen Matthew Nancy Donald Betty "
    "Anthony Lisa Mark Sandra Paul Ashley Steven Kimberly George Donna Kenneth Helen Andrew Carol Edward "
    "Michelle Joshua Emily Brian Amanda Kevin Melissa Ronald Deborah Timothy Laura Jason Stephanie Jeffrey "
    "Rebecca Ryan Sharon Gary Cynthia Nicholas Kathleen Eric Anna Jacob Shirley Stephen Ruth Jonathan Lira "
    "Larry Angela Frank Brenda Scott Virginia Justin Pamela Brandon Catherine Raymond Katherine Gregory "
    "Nicole Samuel Christine Benjamin Samantha Patrick Janet Jack Debra Dennis Carolyn Alexander Rachel Jerry "
    "Heather Tyler Maria Henry Diane Douglas Julie Aaron Joyce Peter Emma Jose Frances Walter Evelyn Adam "
    "Joan Zachary Martha Nathan Christina Harold Kelly Kyle Lauren Carl Victoria Arthur Judith Gerald Alice "
    "Roger Ann Keith Cheryl Lawrence Jean Jeremy Doris Terry Megan Albert Marie Joe Andrea Sean Kathryn Nick "
    "Jacqueline Christian Gloria Jesse Teresa Austin Sara Billy Janice Bruce Hannah Ralph Julia Bryan Rose "
    "Ethan Theresa Roy Grace Eugene Judy Jordan Beverly Louis Olivia Wayne Denise Alan Marilyn Harry Amber "
    "Russell Danielle Juan Brittany Dylan Diana Randy Mildred Philip Jane Vincent Madison Noah Lori Bobby "
    "Tiffany Howard Kathy Gabriel Tammy Johnny Kayla Felix Clara Hugo Nora Oscar Ivy Leo Ruby Max Ella Simon "
    "Lucy Martin Violet Stanley Hazel Edgar Iris Victor June";

std::string FriendsView::GetFakeNameFor(int64_t playerId)
{
    static const auto names = Split(kNames, " ");
    return std::string(names[size_t(std::max<int64_t>(playerId, 0)) % names.size()]);
}

} // namespace Krell
