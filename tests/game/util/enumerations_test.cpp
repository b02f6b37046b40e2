#include "game/util/bit_flags32.h"
#include "game/util/collections.h"
#include "game/util/enum_utilities.h"
#include <gmock/gmock.h>

namespace Krell {

using testing::ElementsAre;

namespace {

enum class Mode : int32_t { Ghost = -1, Quiet = 0, Fast = 1, High = 2, Wide = 4 };
ENUM(Mode, Ghost, Wide, Quiet, Fast, High)

enum class Way { Old, New, Left, Gone };
const engine::EnumInfo& DescribeEnum(engine::EnumTag<Way>)
{
    static constexpr engine::EnumMember members[] = {{"Old", 0, true}, {"New", 0}, {"Left", 1}, {"Gone", 3, true}};
    static const engine::EnumInfo info("Way", members, sizeof(Way), false);
    return info;
}

} // namespace

TEST(BitFlags32, IsAMaskOrASetOfIndices)
{
    BitFlags32 flags = 3;
    EXPECT_TRUE(flags.IsSet(0) && !flags.IsAnySet(0));
    EXPECT_TRUE(flags.IsSet(1) && !flags.IsAllSet(1) && flags.IsAllSet(3));
    EXPECT_TRUE(!flags.IsSet(6) && flags.IsAnySet(6));
    flags.SetIndex(33, false); // counts modulo 32
    EXPECT_EQ(flags.ToInt(), 1);
    flags.SetIndex(31, true);
    EXPECT_TRUE(flags.IsIndexSet(63) && flags.ToInt() < 0);

    EXPECT_EQ(BitFlags32::AllSelected<Way>(), 3);
    EXPECT_EQ(BitFlags32::AllSelectedNonFlags<Way>(), 0b1011);
    EXPECT_EQ(BitFlags32::AllSelectedNonFlags<Mode>(), int(0x80000017)); // -1 is bit 31
}

TEST(EnumUtilities, ListsByUnsignedValueAndParses)
{
    EXPECT_THAT(EnumUtilities::GetNames<Mode>(), ElementsAre("Quiet", "Fast", "High", "Wide", "Ghost"));
    EXPECT_THAT(EnumUtilities::GetValuesAsInt<Mode>(), ElementsAre(0, 1, 2, 4, -1));

    EXPECT_EQ(EnumUtilities::Parse<Mode>("Fast, Wide"), Mode(5));
    EXPECT_THROW(EnumUtilities::Parse<Mode>("fast"), std::invalid_argument);
    for (auto* text : {"", "fast", "Fast,", "99999999999"})
        EXPECT_EQ(EnumUtilities::SafeParse(text, Mode::High), Mode::High) << text;

    Mode mode = Mode::High;
    EXPECT_TRUE(EnumUtilities::TryConvertEnum(Mode::Wide, mode) && mode == Mode::Wide);
    EXPECT_TRUE(!EnumUtilities::TryConvertEnum(Mode(99), mode) && mode == Mode());
    EXPECT_THROW(EnumUtilities::TryConvertEnum(Way::Left, mode), std::bad_cast);
}

TEST(GenericExtensions, AValueIsObsoleteWhenAllItsNamesAre)
{
    EXPECT_FALSE(GenericExtensions::IsObsolete(Way::Old)); // New has the same value
    EXPECT_TRUE(GenericExtensions::IsObsolete(Way::Gone));
    EXPECT_THROW(GenericExtensions::IsObsolete(Way(2)), std::invalid_argument);
}

} // namespace Krell
