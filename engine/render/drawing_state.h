// What the draw phase keeps between its files.
#pragma once
#include "engine/base/signal.h"
#include "engine/objects/live_list.h"
#include "engine/render/camera.h"
#include "engine/render/frame_picture.h"

namespace engine {

struct DrawingState {
    static DrawingState& Get();

    Signal<Camera&> preDraw;
    std::vector<Ref<Camera>> cameras; // of this frame: a hook may switch them
    Ref<Camera> camera;               // whose turn it is
    FramePicture frame;
    std::vector<Asset<AssetObject>> held; // until the frame has been drawn
    DrawStatistics statistics;
};

// Components that are seen. Each adds itself to the frame, once, when there is a painter.
class Drawable : public LiveMember<Drawable> {
public:
    virtual void AddTo(FramePicture& frame) = 0;
    static LiveList<Drawable>& All(); // enabled ones, in the order of enabling

protected:
    ~Drawable() = default;
};

} // namespace engine
