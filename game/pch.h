// Precompiled for game/ and its tests: what nearly every file of the game reads. Each file still names what it uses;
// a header of the game doesn't belong here, since all files are compiled again when one of these changes.
#pragma once
#include "engine/pch.h"
#include "engine/app/session.h"
#include "engine/base/date_time.h"
#include "engine/base/signal.h"
#include "engine/json/json.h"
#include "engine/objects/callback_list.h"
#include "engine/objects/objects.h"
#include "engine/routines/routine.h"
#include "engine/ui/canvas.h"
#include <chrono>
#include <deque>
#include <list>
#include <map>
#include <ranges>
#include <set>
#include <unordered_set>
#include <variant>
