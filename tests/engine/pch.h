// Precompiled for the tests of the engine.
#pragma once
#include "engine/pch.h"
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>
