// Signing up to the newsletter: what the service is told, what the player sees, and the reward.
#include "app/played_server.h"
#include "engine/app/in_flight.h"
#include "engine/bridge/bridge.h"
#include "engine/driver/loopback_server.h"
#include "engine/ui/text_field.h"
#include "game/newsletter/email_registration_plugin.h"
#include "game/newsletter/newsletter_rest.h"
#include "game/platform/plugin_controller.h"
#include "game/profile/state/player_state_writer.h"
#include "game/ui/page_identifiers.h"
#include "game/vaz/server_dispatch.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

// Follows a newsletter sign-up from the bytes of a request to the reward. The first tests take the
// parts alone: the encoding, the handling of replies, and the checks on a Form that stands in for
// the game's plugin. The later ones let Reader play the game against Service, a local HTTP server
// whose switches confirm the address, hold back the answer or spoil its status. Service and the
// tests share those switches as atomics and the noted bodies under a lock. Where an answer is held
// back, isSlow and InFlight::LetTimeRun are switched together, on before the request and off
// before its result is awaited.
std::string Hex(ByteView bytes)
{
    std::string text;
    for (uint8_t byte : bytes) text += (text.empty() ? "" : " ") + ToHex(byte, 2);
    return text;
}

TEST(NetworkBufferTest, NumbersAndTextsAreWrittenAsTheServiceReadsThem)
{
    // Seven bits go into a byte, the lowest first, and the high bit says that more follow: 300 is
    // 2 * 128 + 44, so 44 with the high bit (AC) and then 02. A negative number is written as its
    // 32 unsigned bits, which takes five bytes.
    for (auto& [number, bytes] : {std::pair(127, "7F"), {128, "80 01"}, {300, "AC 02"}, {-1, "FF FF FF FF 0F"}}) {
        // The buffer has just the predicted length, so a wrong prediction shows as an exception or
        // as bytes too many.
        Bytes room(NetworkBuffer::varInt32Length(number));
        NetworkBuffer(room).writeInt32(number);
        EXPECT_EQ(Hex(room), bytes);
        EXPECT_EQ(NetworkBuffer(room).readInt32(), number);
    }
    Bytes room(4);
    NetworkBuffer(room).writeStringArray({"a", std::nullopt});
    // The count 2, then "a" as length plus one (02) and its byte 61, then 00 for the missing text.
    // Adding one to the length keeps 0 free for "no text", so an empty text and a missing one
    // differ.
    EXPECT_EQ(Hex(room), "02 02 61 00");
    // Both bytes announce a further one, so the number runs past the end of the buffer. The same
    // two bytes are too few for "abc", which needs four.
    Bytes endless = {0x80, 0x80};
    EXPECT_THROW(NetworkBuffer(endless).readVarInt32(), std::out_of_range);
    EXPECT_THROW(NetworkBuffer(endless).writeString("abc"), std::out_of_range);
    // 127 letters are stored with the length 128, which no longer fits seven bits: two bytes and
    // the text make 129.
    EXPECT_EQ(NetworkBuffer::stringLength(std::string(127, 'x')), 129u);
}

TEST(NewsletterReplyTest, WhyThereIsNoMessageIsLogged)
{
    using Status = HTTPRequestBehaviour::Status;
    using enum QXNewsLetterRESTHandler::ResponseErrorTypes;
    GameLoop loop;
    std::vector<std::pair<Status, QXNewsLetterRESTHandler::ResponseErrorTypes>> heard;
    QXNewsLetterRESTHandler::OnError = [&](Status status, auto error) { heard.emplace_back(status, error); };
    auto read = [](Status status, std::optional<Bytes> data) {
        return QXNewsLetterRESTHandler::BinaryResponseHandler<MParticleAPI::EmailRegistrationStatus>(status, data);
    };
    EXPECT_FALSE(read(Status::Timeout, {}));
    loop.ExpectError("No URI specified");
    // This request gives the name that stands in brackets in the messages expected below. It fails
    // by itself, with the error awaited above.
    QXNewsLetterRESTClient::post(
        "nowhere", {}, [](auto, auto) {}, 1);
    loop.Frames(3);
    // Forgets what was reported up to here, so that the count at the end is that of the cases
    // alone.
    heard.clear();

    // A message is a row of field numbers, each followed by its value: field 0 with the value 5.
    // The other one has field 1 before field 0, and the decoder insists on rising numbers.
    const Bytes known = {0, 5}, outOfOrder = {1, 5, 0, 5};
    // Without data the error type stays None, whatever the status. Data that can be read but comes
    // with a bad status gives Unknown, and data that can't be read gives ResponseDecodingError
    // even where the status is Success.
    const std::tuple<Status, std::optional<Bytes>, const char*, QXNewsLetterRESTHandler::ResponseErrorTypes> cases[] = {
        {Status::Timeout, {}, "[nowhere] HTTP request timed out before server responded.", None},
        {Status::Success, {}, "[nowhere] HTTP server gave 'Success' code but response data was empty.", None},
        {Status::Forbidden, {}, "[nowhere] HTTP request was forbidden", None},
        {Status::LoginTimeOut, {}, "[nowhere] HTTP refused. Access Token invalid", None},
        {Status::NotFound, {}, "[nowhere] HTTP server returned bad status code: NotFound", None},
        {Status::NotFound, known, "a bad status code with error code: (NotFound) and no error detail.", Unknown},
        {Status::Success, outOfOrder, "could not be parsed. Decoding exception: ", ResponseDecodingError},
        {Status::NotFound, outOfOrder, "invalid response data and a bad status code: NotFound", ResponseDecodingError}};
    for (auto& [status, data, text, error] : cases) {
        EXPECT_FALSE(read(status, data));
        loop.ExpectError(text);
        EXPECT_EQ(heard.back(), std::pair(status, error)) << text;
    }
    EXPECT_EQ(int32_t(read(Status::Success, known)->ErrorCode), 5);
    // The good reply just read must not have been reported as an error.
    EXPECT_EQ(heard.size(), std::size(cases));
}

// --- what the player fills in ----------------------------------------------------------------------------------------

struct Form : IEmailRegistrationPlugin {
    // These values pass the checks, so a test spoils one field and knows that the result comes
    // from that field.
    Form()
    {
        Email = "a@b.co";
        DateOfBirth = "31/12/2000";
        CountryCode = "GB";
        Language = Culture::Find("en");
        PreferredPlatforms = {EmailRegistrationPreferredPlatform::Xbox};
    }
    std::string AcquisitionSourceValue() const override { return "test"; }
    const Culture& SystemCulture() const override { return *Culture::Find("en-GB"); }
    int CountryOverAge() const override { return 16; }
    bool IsRewarded() const override { return false; }
    bool IsVerified() const override { return false; }

    // Counts on Subscribe calling back before it returns, since the result is handed on right
    // after. The validation is copied because the callback only gets a reference.
    EmailRegistrationModule::ValidationResult Look()
    {
        EmailRegistrationModule::ValidationResult seen;
        EmailRegistrationModule(*this).Subscribe(true, [&](auto& validation, auto&) { seen = validation; });
        return seen;
    }
};

TEST(NewsletterFormTest, EachFieldIsLookedAt)
{
    using enum EmailRegistrationErrorCode;
    EngineOptions options;
    // A fixed day, as the limits for the date of birth below are counted from it.
    options.clock = std::make_unique<SimulatedClock>(DateTime(2026, 3, 15, 12));
    GameLoop loop(std::move(options));
    EXPECT_TRUE(Form().Look().Success());

    // An empty or blank address is invalid but has no error code, so both the flag and the code
    // have to be looked at.
    const std::tuple<std::string, bool, EmailRegistrationErrorCode> emails[] = {
        {"", false, None},
        {"  ", false, None},
        {"a@b", false, InvalidEmailErrorCode},
        {"a@b.", false, InvalidEmailErrorCode},
        {"a@.co.uk", false, None},
        {"a b@c.de", false, InvalidEmailErrorCode},
        {"a@b@c.de", false, InvalidEmailErrorCode},
        {"@b.de", false, InvalidEmailErrorCode},
        {"A.b+c@d-e.example.org", true, None}};
    for (auto& [email, isValid, code] : emails) {
        Form form;
        form.Email = email;
        auto result = form.Look();
        EXPECT_EQ(result.IsEmailInvalid, !isValid) << email;
        if (email == "a@.co.uk")
            loop.ExpectError("domain normalisation"); // no such domain: its code is that of the failure
        else
            EXPECT_EQ(result.EmailErrorCode, code) << email;
    }
    Form abroad;
    abroad.Email = "Jo@Bücher.Example";
    EXPECT_TRUE(abroad.Look().Success());
    // The domain is turned into its ASCII form and written back into the form. What stands before
    // the @ keeps its capital letter.
    EXPECT_EQ(abroad.Email, "Jo@xn--bcher-kva.Example");

    // The clock says 15 March 2026 and the age asked for is 16: born on 15/03/2010 is just old
    // enough, a day later is too young. Tomorrow's date is invalid rather than too young. Day and
    // month come first and the year needs four digits, while dots, blanks around the date and
    // full-width digits are accepted.
    const std::pair<const char*, EmailRegistrationErrorCode> dates[] = {{"2000-12-31", InvalidDateOfBirthErrorCode},
                                                                        {"16/03/2026", InvalidDateOfBirthErrorCode},
                                                                        {"16/03/2010", UnderageDatOfBirthErrorCode},
                                                                        {"15/03/2010", None},
                                                                        {"16/03/90", InvalidDateOfBirthErrorCode},
                                                                        {"30/02/1990", InvalidDateOfBirthErrorCode},
                                                                        {"16/1990", InvalidDateOfBirthErrorCode},
                                                                        {" 01/02/1980 ", None},
                                                                        {"31.3.1990", None},
                                                                        {"３１／０３／１９９０", None}};
    for (auto& [date, code] : dates) {
        Form form;
        form.DateOfBirth = date;
        EXPECT_EQ(form.Look().DateOfBirthErrorCode, code) << date;
    }
    // Three faults at once, to show that the checks don't stop at the first one. The country code
    // is refused for its small letters.
    Form empty;
    empty.CountryCode = "gb";
    empty.Language = nullptr;
    empty.PreferredPlatforms.clear();
    auto result = empty.Look();
    EXPECT_TRUE(result.IsCountryCodeInvalid && result.IsLanguageInvalid && result.ArePreferredPlatformsInvalid);
}

// --- the whole way ---------------------------------------------------------------------------------------------------

class Service {
public:
    std::string Address() const { return m_server.Address(""); }
    std::string LastBody(std::string_view path)
    {
        std::lock_guard lock(m_mutex);
        // A path that hasn't been asked for gives an empty text, not an error.
        return m_bodies[std::string(path)];
    }
    std::atomic<bool> isConfirmed = false, isSlow = false;
    std::atomic<int> status = 200;

private:
    std::mutex m_mutex;
    std::map<std::string, std::string> m_bodies;
    // Declared last, so that it is destroyed first: the handler uses the mutex, the bodies and the
    // switches, which have to outlive it.
    LoopbackServer m_server{[this](const std::string& request) {
        while (isSlow) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // Locked only after the wait, so that a test can call LastBody while an answer is held
        // back.
        std::lock_guard lock(m_mutex);
        // "POST " has five characters, so the path starts at index 5, with its slash, and runs to
        // the next blank.
        auto path = request.substr(5, request.find(' ', 5) - 5);
        m_bodies[path] = request.substr(request.find("\r\n\r\n") + 4);
        // The length is given because the first byte is zero, which would otherwise end the text
        // at once.
        std::string answer("\x00\x84\xA5\xE8\xB7\x0B\x01", 7); // no error, and the status
        answer += isConfirmed ? "\xAA\xB9\xA6\xB4\x03" : "\xA0\x87\xF8\xFC\x0B";
        return "HTTP/1.1 " + std::to_string(status) + " -\r\nContent-Length: " + std::to_string(answer.size()) +
               "\r\n\r\n" + answer;
    }};
};

struct Reader : GameStart { // a grown-up from Britain who knows the game
    // The settings are filled in before the game starts. An empty service address is allowed and
    // means that no newsletter is offered.
    Reader(const std::filesystem::path& folder, const std::string& service)
        : GameStart(folder, [&](EngineOptions& options) {
              options.settings["edition"] = "store";
              options.settings["newsletterHost"] = service;
              options.device.region = "GB";
          })
    {
        UntilMenu("landing");
        WithPlayerStateWriter("test", [](PlayerStateWriter& writer) {
            writer.PlayerState().SetCompletedFTUEPhases(0x3ff);
            writer.PlayerState().SetActiveFTUEPhases(0);
        });
        // Leaves the landing page and comes back, so that it is opened anew with the tutorials
        // done.
        GoTo(MenuPageIdentifier::credits);
        GoTo(MenuPageIdentifier::landing);
        // Closes the dialogs that have come up, one at a time with frames for each to go, as a
        // test has to start with none in the way.
        for (; !DialogSystem::Instance().Empty(); loop.Frames(60)) DialogSystem::Instance().CloseCurrentPage();
    }
    void GoTo(MenuPageIdentifier page)
    {
        MenuSystem::Instance().MoveToPage(page, true);
        // Callers look for the new page's objects right after this, so the change has to be over
        // by then.
        loop.Frames(90);
    }
    static Ref<SceneObject> At(const std::string& path)
    {
        auto object = Objects::FindObject(path);
        // Puts the path into the failure, as a caller that uses the empty result right away would
        // give no hint of which object is missing.
        EXPECT_TRUE(object) << path;
        return object;
    }
    static Ref<SceneObject> Field(const std::string& name)
    {
        return At("/Email registration/Content/Form/View/List/" + name);
    }
    void Type(const std::string& field, const std::string& text)
    {
        auto input = Field(field)->Get<TextField>();
        // The text is set between entering and leaving the field, as it happens when a player
        // types.
        input->Activate();
        input->SetText(text);
        input->Deactivate();
    }
    // Opens the field's dialog and presses the named widgets in the given order, so a button that
    // closes the dialog has to come last. The first widget of a name is taken; a name that isn't
    // found is skipped without a word and shows up later, in the form's result.
    void Choose(const std::string& field, const char* dialog, std::initializer_list<const char*> widgets)
    {
        Field(field)->Get<Button>()->Press();
        UntilDialog(dialog);
        loop.Frames(30);
        for (auto* name : widgets)
            for (auto& widget : DialogSystem::Instance().CurrentPage()->Owner().GetAllBelow<Widget>())
                if (widget->Owner().Name() == name) {
                    widget->Press();
                    break;
                }
        loop.Frames(60);
    }
    // Has to be called on the open registration page. It makes the form valid, and its values are
    // those found again in the bytes of the request.
    void FillIn()
    {
        Type("Email", "a@b.co");
        Type("Date of birth", "31/12/2000");
        Choose("Country", "country_selection", {"Left"});
        Choose("Language", "language_prompt", {"1"});
        Choose("Platforms", "preferred_platform", {"App Store", "Xbox", "Button_okay"});
        Field("Agreement")->Get<Toggle>()->Press();
    }
    static bool IsSeen(const char* view)
    {
        return Objects::FindObject("/Email registration/Content/" + std::string(view)) != nullptr;
    }
    static KrellEmailRegistrationPlugin& Newsletter() { return **QXPluginController::EmailRegistrationPlugin; }
};

TEST(NewsletterTest, IsOfferedWhereAServiceIsNamed)
{
    Service service;
    // The second round names no service, and the button must be gone.
    for (auto& host : {service.Address(), std::string()}) {
        Reader game({}, host);
        EXPECT_EQ(Objects::FindObject("/Landing/Content/Newsletter") != nullptr, !host.empty());
    }
}

TEST(NewsletterTest, FromTheFormToTheReward)
{
    TemporaryFolder folder;
    Service service;
    {
        Reader game(folder.Path(), service.Address());
        game.At("/Landing/Content/Newsletter")->Get<Button>()->Press();
        game.UntilMenu("email_registration");
        game.loop.Frames(60);
        game.Field("Subscribe")->Get<Button>()->Press(); // an empty form
        // Country is left out of this list: the region GB set by Reader has already filled it in.
        for (auto* field : {"Email", "Date of birth", "Language", "Platforms", "Agreement"})
            EXPECT_TRUE(game.Field(std::string(field) + "/Invalid")->IsActive()) << field;
        EXPECT_FALSE(game.Field("Country")->FindChild("Invalid")->IsActive()) << "the phone knows it";

        game.FillIn();
        game.Field("Subscribe")->Get<Button>()->Press();
        game.Until([&] { return game.IsSeen("Waiting"); });
        EXPECT_FALSE(game.IsSeen("Form") || game.IsSeen("Busy"));
        // Field 0 is the address: 07 for its six letters plus one. The date follows in field 1,
        // turned round to 2000-12-31, then country, language and source. Field 5 is a list: 02 for
        // two platforms, each with its own length, 0A for "app_store" and 05 for "xbox".
        EXPECT_EQ(Hex(AsBytes(service.LastBody("/mparticle/emailRegistration"))),
                  "00 07 61 40 62 2E 63 6F 01 0B 32 30 30 30 2D 31 32 2D 33 31 02 03 47 42 03 03 65 6E 04 12 4A 6F 72 "
                  "72 69 6E 4B 72 65 6C 6C 4D 6F 62 69 6C 65 05 02 0A 61 70 70 5F 73 74 6F 72 65 05 78 62 6F 78");
    }
    // The first game has ended with the block above. This one starts from the same folder and so
    // knows only what was saved there.
    Reader game(folder.Path(), service.Address());
    EXPECT_EQ(game.Newsletter().Email, "a@b.co") << "the address has yet to be confirmed";
    service.isConfirmed = true;
    game.GoTo(MenuPageIdentifier::email_registration); // asks by itself
    game.Until([&] { return game.IsSeen("Verified"); });
    // The question about the status carries nothing but the address.
    EXPECT_EQ(Hex(AsBytes(service.LastBody("/mparticle/checkEmailRegistrationStatus"))), "00 07 61 40 62 2E 63 6F");

    // Counted before the landing page opens, since the reward is offered there.
    int before = PlayerState::Instance()->GetGarnetRings();
    game.GoTo(MenuPageIdentifier::landing);
    game.UntilDialog("email_registration_reward");
    game.PressInDialog("Button_okay");
    // The reward may be paid once only, so the sum below has to hold after this second call as
    // well.
    game.Newsletter().RewardPlayer(); // pressed again
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), before + KrellEmailRegistrationPlugin::RewardQuantity);
}

// What the service has registered is known to the game, also when the player didn't wait for its answer. Who comes back
// before it waits on.
TEST(NewsletterTest, TheAnswerFindsThePageGone)
{
    for (bool comesBack : {false, true}) {
        Service service;
        Reader game({}, service.Address());
        game.GoTo(MenuPageIdentifier::email_registration);
        game.FillIn();
        // Set after the form is filled in and before it is sent, so the request is certain to be
        // open when the page is left. Letting time run lets the frames of GoTo pass meanwhile.
        service.isSlow = true;
        InFlight::LetTimeRun(true);
        game.Field("Subscribe")->Get<Button>()->Press();
        game.GoTo(MenuPageIdentifier::landing);
        EXPECT_FALSE(game.Newsletter().IsSubscribed());
        if (comesBack) {
            game.GoTo(MenuPageIdentifier::email_registration);
            EXPECT_TRUE(game.IsSeen("Busy"));
        }
        service.isSlow = false;
        InFlight::LetTimeRun(false);
        game.Until([&] { return game.Newsletter().IsSubscribed(); });
        // The answer is kept in both rounds, but a page shows it only if the player has come back
        // to one.
        EXPECT_EQ(game.IsSeen("Waiting"), comesBack);
        EXPECT_FALSE(game.IsSeen("Form") || game.IsSeen("Busy"));
    }
}

// He asked just before another one signed in, whose page may already be open.
TEST(NewsletterTest, TheNextPlayerGetsNoAnswerOfTheFormer)
{
    Service service;
    Reader game({}, service.Address());
    PlayedServer server;
    // The first player has to be signed in before he asks, or there would be no change of player
    // later.
    game.Until([] { return *ServerDispatch::LastUsedPlayerID == PlayedServer::Player; });
    game.GoTo(MenuPageIdentifier::email_registration);
    game.FillIn();
    // The address counts as confirmed too, so an answer given to the wrong player would show in
    // the checks at the end.
    service.isSlow = service.isConfirmed = true;
    InFlight::LetTimeRun(true);
    game.Field("Subscribe")->Get<Button>()->Press();
    server.TakeFor(8);
    // One sign-in fails and another succeeds while the request is still open; the game then tells
    // of the changed account.
    Bridge::Post("WQPluginSocial", "OnLoginFail", "gc");
    Bridge::Post("WQPluginSocial", "OnLoginSuccess", "fb\nben\nBen");
    game.GoTo(MenuPageIdentifier::landing);
    game.UntilDialog("account_changed");
    game.GoTo(MenuPageIdentifier::email_registration);
    // The open request belongs to the former player, so the new one's page doesn't wait for it.
    EXPECT_FALSE(game.IsSeen("Busy"));
    service.isSlow = false;
    InFlight::LetTimeRun(false);
    // Nothing is expected to change, so there is nothing on the page to wait for. Waiting until no
    // request is open, and two frames more, makes sure the late answer has come in before the
    // checks.
    game.Until([] { return InFlight::Open().empty(); });
    game.loop.Frames(2);
    EXPECT_TRUE(game.IsSeen("Form"));
    EXPECT_FALSE(game.Newsletter().IsSubscribed());
    EXPECT_EQ(game.Newsletter().Email, "");
}

// The text in the game is that of the kids' edition, which asks for nothing.
TEST(NewsletterTest, ItsPrivacyPolicyIsThatOfThisEdition)
{
    Service service;
    Reader game({}, service.Address());
    game.GoTo(MenuPageIdentifier::email_registration);
    game.Field("Privacy")->Get<Button>()->Press();
    game.UntilDialog("email_registration_error"); // nobody tells where it is
    // The player stays where he was, and the page isn't left waiting.
    EXPECT_EQ(MenuSystem::Instance().CurrentPageID(), int32_t(MenuPageIdentifier::email_registration));
    EXPECT_FALSE(game.IsSeen("Busy"));
}

TEST(NewsletterTest, AServiceThatFailsIsTold)
{
    Service service;
    Reader game({}, service.Address());
    game.GoTo(MenuPageIdentifier::email_registration);
    game.FillIn();
    // The body is still a proper answer; the status alone makes it a failure. The form stays open,
    // so the player can try again.
    service.status = 503;
    game.Field("Subscribe")->Get<Button>()->Press();
    game.UntilDialog("email_registration_error");
    EXPECT_TRUE(Contains(game.At("/Email registration error/Content/Panel/Code")->Get<Text>()->text, "ServerError"));
    EXPECT_TRUE(game.IsSeen("Form"));
    EXPECT_FALSE(game.IsSeen("Busy"));
}

} // namespace
} // namespace Krell
