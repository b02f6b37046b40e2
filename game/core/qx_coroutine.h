// QXCoroutine: a host for routines of code that has no object of its own. Made on first use, kept across scene loads.
//
//     QXCoroutine::Instance()->StartRoutine(Fade(clip));
#pragma once
#include "game/namespaces.h"

namespace Ostrel {

class QXCoroutine : public Component {
    TYPE(QXCoroutine)
public:
    static Ref<QXCoroutine> Instance(); // never none
};

} // namespace Ostrel
