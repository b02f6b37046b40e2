#include "engine/window/desktop_window.h"
#include "engine/audio/sound_device.h"
#include "engine/device/actions.h"
#include "engine/device/device.h"
#include "engine/files/files.h"
#include "engine/input/input.h"
#include "engine/render/image_file.h"
#include "engine/ui/event_system.h"
#include "engine/window/display_end.h"
#include <csignal>

namespace engine {

namespace {
constexpr int kWidth = 540, kHeight = 960;
constexpr float kNarrowest = 9 / 21.f, kWidest = 3 / 4.f; // width by height of phones and tablets

std::optional<Key> KeyOf(SDL_Keysym pressed)
{
    SDL_Keycode code = pressed.sym;
    if (code >= SDLK_a && code <= SDLK_z) return Key(int(Key::A) + code - SDLK_a);
    // Russian and Greek keyboards have letters of their own there.
    bool isLetter = code > 127 && !(code & SDLK_SCANCODE_MASK);
    if (isLetter && pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z)
        return Key(int(Key::A) + pressed.scancode - SDL_SCANCODE_A);
    if (code >= SDLK_F1 && code <= SDLK_F12) return Key(int(Key::F1) + int(code - SDLK_F1));
    switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return Key::Escape;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return Key::Enter;
    case SDLK_TAB: return Key::Tab;
    case SDLK_SPACE: return Key::Space;
    case SDLK_BACKSPACE: return Key::Backspace;
    case SDLK_DELETE: return Key::Delete;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_UP: return Key::Up;
    case SDLK_DOWN: return Key::Down;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
    default: return std::nullopt;
    }
}

// By their place: some keyboards write them only with Shift held.
std::optional<char> DigitOf(SDL_Keysym pressed)
{
    for (int first : {SDL_SCANCODE_1, SDL_SCANCODE_KP_1}) // 0 comes after 9
        if (int place = pressed.scancode - first; place >= 0 && place < 10) return char('0' + (place + 1) % 10);
    return std::nullopt;
}
} // namespace

DesktopWindow::DesktopWindow(const std::string& title)
    : m_context(title, kWidth, kHeight), m_painter(std::make_unique<GlPainter>(m_context.HasGraphicsCard()))
{
    // SDL takes SIGTERM for a closed window. So does a terminal that is closed, unless the player said nohup.
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
    SDL_SetWindowMinimumSize(m_context.Window(), kWidth / 3, kHeight / 3);
    SDL_GL_SetSwapInterval(1);
    EndWithDisplay(m_context.Window());
    Drawing::SetPainter(m_painter.get());
    SoundDevice::Open();
    SetDeviceActions({.openLink = [](auto& address) { return SDL_OpenURL(address.c_str()) == 0; },
                      .writeClipboard = [](auto& text) { SDL_SetClipboardText(text.c_str()); }});
}
DesktopWindow::~DesktopWindow()
{
    SoundDevice::Close(); // an engine that never came to be can't
    Drawing::SetPainter(nullptr);
}

void DesktopWindow::SetIcon(const std::filesystem::path& picture)
{
    int width, height;
    auto file = Files::ReadBytes(picture);
    auto pixels = file ? DecodeImage(*file, width, height) : std::nullopt;
    if (!pixels) return;
    auto* icon =
        SDL_CreateRGBSurfaceWithFormatFrom(pixels->data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(m_context.Window(), icon);
    SDL_FreeSurface(icon);
}

DesktopWindow::Area DesktopWindow::Screen() const
{
    int width, height;
    SDL_GL_GetDrawableSize(m_context.Window(), &width, &height);
    Area area{0, 0, std::max(1, width), std::max(1, height)};
    area.width = std::min(area.width, int(float(height) * kWidest));
    area.height = std::min(area.height, int(float(area.width) / kNarrowest));
    area.x = (width - area.width) / 2;
    area.y = (height - area.height) / 2;
    return area;
}

void DesktopWindow::DescribeComputer(DeviceFacts& device)
{
    device.operatingSystem = SDL_GetPlatform();
    device.hasKeyboard = true;
    SDL_Locale* wishes = SDL_GetPreferredLocales(); // the dearest first
    if (!wishes) return;
    device.language = wishes->language;
    device.region = wishes->country ? wishes->country : "";
    SDL_free(wishes);
}

void DesktopWindow::Describe(DeviceFacts& device) const
{
    Area screen = Screen();
    device.screenWidth = screen.width;
    device.screenHeight = screen.height;
    int points, pixels;
    SDL_GetWindowSize(m_context.Window(), &points, nullptr);
    SDL_GL_GetDrawableSize(m_context.Window(), &pixels, nullptr);
    device.dpi = 100 * float(std::max(1, pixels)) / float(std::max(1, points));
}

double DesktopWindow::ScreenRate() const
{
    SDL_DisplayMode mode;
    bool isKnown = SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(m_context.Window()), &mode) == 0;
    return isKnown && mode.refresh_rate > 0 ? mode.refresh_rate : 60;
}

void DesktopWindow::BeginFrame()
{
    // Input methods keep the keys that they may need: nothing of a run's must reach them.
    if (Input::IsEditing() != bool(SDL_IsTextInputActive()))
        Input::IsEditing() ? SDL_StartTextInput() : SDL_StopTextInput();
    SDL_Event event;
    while (SDL_PollEvent(&event)) Handle(event);
    Area screen = Screen();
    if (screen.width != Device().screenWidth || screen.height != Device().screenHeight) {
        DeviceFacts facts = Device();
        Describe(facts);
        SetDevice(facts);
    }
}

void DesktopWindow::EndFrame()
{
    Area screen = Screen();
    int width, height;
    SDL_GL_GetDrawableSize(m_context.Window(), &width, &height);
    m_painter->Show(screen.x, height - screen.y - screen.height, screen.width, screen.height);
    SDL_GL_SwapWindow(m_context.Window());
}

// --- events ----------------------------------------------------------------------------------------------------------

Vector2 DesktopWindow::ToScreen(float x, float y) const
{
    int width, height;
    SDL_GL_GetDrawableSize(m_context.Window(), &width, &height);
    Area screen = Screen();
    return {x * float(width) - float(screen.x), float(screen.height) - (y * float(height) - float(screen.y))};
}

void DesktopWindow::Handle(const SDL_Event& event)
{
    auto place = [&](int x, int y) {
        int width, height;
        SDL_GetWindowSize(m_context.Window(), &width, &height);
        return ToScreen(float(x) / float(std::max(1, width)), float(y) / float(std::max(1, height)));
    };
    auto mouse = [&](int x, int y, TouchPhase phase) { Input::Feed({0, place(x, y), phase}); };
    switch (event.type) {
    case SDL_QUIT: engine->Post({HostEvent::Quit}); break;
    case SDL_MOUSEBUTTONDOWN:
        if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) break;
        m_mouseDown = true;
        SDL_CaptureMouse(SDL_TRUE); // a drag may leave the window
        mouse(event.button.x, event.button.y, TouchPhase::Began);
        break;
    case SDL_MOUSEMOTION:
        if (event.motion.which != SDL_TOUCH_MOUSEID && m_mouseDown)
            mouse(event.motion.x, event.motion.y, TouchPhase::Moved);
        break;
    case SDL_MOUSEBUTTONUP:
        if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) break;
        if (!std::exchange(m_mouseDown, false)) break;
        SDL_CaptureMouse(SDL_FALSE);
        mouse(event.button.x, event.button.y, TouchPhase::Ended);
        break;
    case SDL_MOUSEWHEEL: {
        int x, y;
        SDL_GetMouseState(&x, &y);
        Pointers::Scroll(place(x, y), event.wheel.preciseY);
        break;
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: HandleFinger(event.tfinger); break;
    case SDL_KEYDOWN:
    case SDL_KEYUP: HandleKey(event.key); break;
    case SDL_TEXTINPUT:
        if (!m_isCommand) Input::FeedText(event.text.text);
        break;
    case SDL_WINDOWEVENT:
        switch (event.window.event) {
        case SDL_WINDOWEVENT_FOCUS_GAINED: engine->Post({HostEvent::Focus}); break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            m_mouseDown = false;
            Input::CancelTouches();
            engine->Post({HostEvent::Unfocus});
            break;
        case SDL_WINDOWEVENT_MINIMIZED:
            SoundDevice::Pause(true);
            engine->Post({HostEvent::Pause});
            break;
        case SDL_WINDOWEVENT_RESTORED:
            SoundDevice::Pause(false);
            engine->Post({HostEvent::Resume});
            break;
        }
        break;
    }
}

void DesktopWindow::HandleKey(const SDL_KeyboardEvent& event)
{
    bool down = event.state == SDL_PRESSED;
    auto key = KeyOf(event.keysym);
    m_isCommand = event.keysym.mod & (KMOD_CTRL | KMOD_GUI);
    if (key && (!event.repeat || key == Key::Backspace)) Input::Feed(*key, down);
    bool isWriting = SDL_IsTextInputActive(); // then a digit comes as text, like any letter
    if (auto digit = DigitOf(event.keysym); digit && down && !event.repeat && !isWriting && !m_isCommand)
        Input::FeedText({&*digit, 1});
    if (down && key == Key::V && m_isCommand) {
        char* text = SDL_GetClipboardText();
        if (text) Input::FeedText(text);
        SDL_free(text);
    }
}

void DesktopWindow::HandleFinger(const SDL_TouchFingerEvent& event)
{
    auto place = std::find(m_fingers.begin(), m_fingers.end(), event.fingerId);
    if (event.type == SDL_FINGERDOWN && place == m_fingers.end()) {
        place = std::find(m_fingers.begin(), m_fingers.end(), SDL_FingerID(-1)); // a number that is free again
        if (place == m_fingers.end()) place = m_fingers.insert(place, -1);
        *place = event.fingerId;
    }
    if (place == m_fingers.end()) return;
    auto phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
                 : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                              : TouchPhase::Moved;
    Input::Feed({int(place - m_fingers.begin()) + 1, ToScreen(event.x, event.y), phase});
    if (event.type == SDL_FINGERUP) *place = SDL_FingerID(-1);
}

} // namespace engine
