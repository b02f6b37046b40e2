// Precompiled for all tests.
#pragma once
#include "engine/pch.h"
#include <gmock/gmock.h>
#include <gtest/gtest.h>
