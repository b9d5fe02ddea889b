#include "controls/ParticleNode.h"

void ParticleNode::setParticleFile(std::string_view source) {
    source.remove_prefix(source.rfind('/') + 1);  // past the end: none, and all of it stays
    setStyle(ParticleStyle::of(source.substr(0, source.rfind('.'))));
}
