// What flies off creatures. Each call gives the mob a new emitter, which goes along with it; a mob makes its own when
// it first needs it.
#pragma once

class Mob;
class Particles;

namespace MobParticles {

Particles& AddHearts(Mob& mob);  // rise above its head
Particles& AddMagic(Mob& mob);   // sparks round its body
void ShowBlast(Mob& mob);        // fire and smoke, over within two seconds

}  // namespace MobParticles
