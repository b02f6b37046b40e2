// Precompiled for the tests.
#pragma once
#include "game/pch.h"
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
