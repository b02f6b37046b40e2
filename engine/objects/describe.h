#pragma once
#include <string>

namespace engine {
class Object;
std::string DescribeObject(const Object* object); // "Root/Door:Hinge", for messages; "none" for none
}
