// GuiGroup: a piece of the interface that is shown and hidden. GuiPage: the group at the root of a page's scene.
//
//     Hidden -> Show -> Opening -> Showing -> Hide -> Closing -> Hidden
//
// Show and Hide are accepted in every state. Screens derive from MenuPage, DialogPage or OverlayPage and call the base's
// operation first when they override one. A page takes input only while it is fully shown.
#pragma once
#include "engine/base/signal.h"
#include "engine/objects/callback_list.h"
#include "engine/ui/canvas.h"
#include "game/foundation/long_enumerations.h"
#include "game/namespaces.h"

namespace Krell {

class GuiPageTransition;

class GuiGroup : public Component {
    TYPE(GuiGroup)
public:
    enum class State { Hidden, Opening, Showing, Closing };

    CallbackList m_onShow, m_onShowComplete, m_onHide, m_onHideComplete;

    // `parameters` is for pages that take data.
    virtual void Show(const Value& parameters = {});
    virtual void Hide();
    virtual void Close() { Hide(); }
    virtual void ShowComplete();
    virtual void HideComplete();
    virtual Ref<GuiPageTransition> GetTransition() { return nullptr; }

    void SetInteractable(bool interactable);
    void SetObjectsActive(bool active);
    Ref<CanvasGroup> PageCanvasGroup() const { return m_canvasGroup; }
    float ShowDuration() const { return m_showDuration; }
    float HideDuration() const { return m_hideDuration; }
    State GetState() const { return m_state; }
    bool IsTranstioning() const { return m_state == State::Opening || m_state == State::Closing; }
    bool IsShowing() const { return m_state == State::Showing; }
    bool IsHidden() const { return m_state == State::Hidden; }
    bool IsClosing() const { return m_state == State::Closing; }

    void OnCreate() override;

protected:
    bool IsImmediatelyInteractable() const { return m_immediatelyInteractable; }

private:
    Routine WaitAndComplete(float seconds, bool shown);
    std::vector<Ref<SceneObject>> m_objectsToActivate; // never the group's own object: its waits would end
    float m_showDuration = 0, m_hideDuration = 0;      // seconds; below 0 the fade takes its own time
    bool m_immediatelyInteractable = false;
    Ref<CanvasGroup> m_canvasGroup;
    State m_state = State::Hidden;
};
ENUM(GuiGroup::State, Hidden, Opening, Showing, Closing)

struct NamedReference {
    std::string m_referenceName;
    Ref<SceneObject> m_referenceValue;
};
RECORD(NamedReference, m_referenceName, m_referenceValue)

class GuiPage : public GuiGroup {
    TYPE(GuiPage)
public:
    // When the page is hidden and its transition delay has passed: only now is it out of the way.
    Signal<GuiPage&> OnPageTransitionDelayElapsed;

    void Show(const Value& parameters = {}) override;
    void Hide() override;
    void ShowComplete() override;
    void HideComplete() override;
    virtual bool CanLeavePage() const { return true; } // screens veto going back here
    virtual std::string_view CameraTagForCanvas() const { return ""; }

    Ref<SceneObject> GetNamedReference(std::string_view name) const;
    const std::string& Identifier() const { return m_identifier; }
    void SetIdentifier(std::string identifier) { m_identifier = std::move(identifier); }
    int32_t IdentifierValue() const; // of the page's member in its enumeration
    float PageTransitionDelay() const { return m_pageTransitionDelay; }

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

protected:
    void FindCamera();

private:
    Routine SearchCamera();
    Routine WaitForTransitionDelay();
    void EnableRayCasters(bool enable);
    bool m_enableDisableBaseCanvas = false;
    std::string m_identifier;
    float m_pageTransitionDelay = 0; // seconds of real time after hiding
    std::vector<NamedReference> m_namedReferences;
    CallbackList m_onEditorLoad, m_onEditorSave; // of the authoring tools
    Ref<Canvas> m_canvas;
    std::vector<Ref<RayCaster>> m_raycasters;
};

class MenuPage : public GuiPage {
    TYPE(MenuPage)
public:
    void Show(const Value& parameters = {}) override;
    void Hide() override;
    void Close() override; // one page back, or all away
    void ShowComplete() override;
    Ref<GuiPageTransition> GetTransition() override;
    std::string_view CameraTagForCanvas() const override { return "Menu Camera"; }

private:
    bool m_fadeTransition = true;
    Connection m_dialogsOpened, m_dialogsClosed;
};

class DialogPage : public GuiPage {
    TYPE(DialogPage)
public:
    void Close() override;
    Ref<GuiPageTransition> GetTransition() override;
    std::string_view CameraTagForCanvas() const override { return "Dialog Camera"; }
    virtual void OnBack() {}
    void CheckBackUpdate(); // once a frame, by dialogs that answer the back key in their own way
};

class OverlayPage : public GuiPage {
    TYPE(OverlayPage)
public:
    enum class OverlayTarget { Background, Menu, Dialog };
    OverlayTarget Target() const { return m_overlayTarget; }
    void SetTarget(OverlayTarget target);

    void Close() override;
    Ref<GuiPageTransition> GetTransition() override;
    std::string_view CameraTagForCanvas() const override;
    void DialogSystemOpenedHandler() { SetInteractable(false); } // for authored listeners
    void DialogSystemClosedHandler() { SetInteractable(true); }

private:
    OverlayTarget m_overlayTarget = OverlayTarget::Background;
    bool m_useFadeTransition = true;
};
ENUM(OverlayPage::OverlayTarget, Background, Menu, Dialog)

// Offers its object's camera to the pages, under the object's tag. The first one of a tag stays.
class GuiPageCamera : public Component {
    TYPE(GuiPageCamera)
public:
    static Ref<Camera> GetCameraFromTag(std::string_view tag);
    void OnCreate() override;
};

} // namespace Krell
