// Precompiled for the tests of the game.
#pragma once
#include "game/pch.h"
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>
