/*
 * Makes the shared host object on the first call and hands out its component again while the held
 * reference isn't empty.
 */
#include "game/core/qx_coroutine.h"
#include "engine/app/session.h"

namespace Ostrel {

DESCRIBE(QXCoroutine, Component) {}

Ref<QXCoroutine> QXCoroutine::Instance()
{
    static Session<Ref<QXCoroutine>> m_instance;
    if (!*m_instance) {
        auto& object = SceneObject::Create("QXCoroutine");
        Scenes::KeepAcrossLoads(object);
        m_instance = Ref<QXCoroutine>(&object.Add<QXCoroutine>());
    }
    return *m_instance;
}

} // namespace Ostrel
