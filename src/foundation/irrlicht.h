#pragma once

// The only way to Irrlicht's headers: the corrected irrXML.h must come first.
#include <irrXML_cxx20.h>

#include <irrlicht.h>
