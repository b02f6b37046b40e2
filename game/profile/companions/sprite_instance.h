// SpriteInstance: a companion that the player owns. The SpriteInventory keeps them.
//
// Durable ones have a level from 0 to 14, shown as 1 to 15: five levels each as child, teen and adult. From one age to
// the next they evolve, for currency or for other companions.
#pragma once
#include "game/profile/companions/sprite.h"
#include "game/store/vendor_context.h"

namespace Krell {

class PlayerStateWriter;
class SpriteBehaviour;

using SpriteInstanceChangedFunc = std::function<void(PlayerStateWriter&)>;

class SpriteInstance : public Object {
    TYPE(SpriteInstance)
public:
    SpriteInstanceChangedFunc OnChangedFunc; // after a change of what the profile holds; set by the inventory

    virtual int RingBreakdownValue() const = 0; // what selling it brings, in gold rings
    virtual Asset<Picture> DisplayImage() const = 0;
    virtual Asset<Picture> DisplayImageEvolved() const = 0; // of its next age
    virtual Asset<Picture> ButtonImage() const = 0;
    virtual void Reset(PlayerStateWriter&) {}
    virtual int PackData() const { return 0; }         // what the profile holds besides its name
    virtual int GetAbstractLevel() const { return 0; } // from 0; of a consumable its rank

    Ref<Sprite> Parent() const { return m_parent; }
    SpriteDefinition Definition() const;
    SpriteDefines::SpriteType Type() const;
    Ref<SpriteBehaviour> Behaviour() const { return m_parentBehaviour; } // its ability
    Colour PrimaryColour() const;

    // --- beside a runner
    void OnSpriteInstanceLoad(Ref<SceneObject> instance, Ref<SceneObject> activeEffect);
    void OnSpriteInstanceUnload();
    Ref<SceneObject> Instance() const { return m_inGameInstance; } // none outside runs
    bool IsActive() const { return m_behaviourActive; }
    void SetEffectActive(bool active); // what is seen of it while its ability acts

protected:
    SpriteInstance(Ref<Sprite> parent, Ref<SpriteBehaviour> behaviour);

private:
    Ref<Sprite> m_parent;
    Ref<SpriteBehaviour> m_parentBehaviour;
    Ref<SceneObject> m_inGameInstance, m_inGameActiveEffect;
    bool m_behaviourActive = false;
};

// Serves one run.
class ConsumableSpriteInstance : public SpriteInstance {
    TYPE(ConsumableSpriteInstance)
public:
    ConsumableSpriteInstance(Ref<ConsumableSprite> parent, Ref<SpriteBehaviour> behaviour);
    Ref<ConsumableSprite> Parent() const { return m_parent; }

    int RingBreakdownValue() const override;
    Asset<Picture> DisplayImage() const override { return m_parent->DisplayImage(); }
    Asset<Picture> DisplayImageEvolved() const override { return DisplayImage(); }
    Asset<Picture> ButtonImage() const override { return m_parent->ButtonImage(); }
    int GetAbstractLevel() const override { return m_parent ? m_parent->Rank() : 0; }

private:
    Ref<ConsumableSprite> m_parent;
};

struct DurableSpriteData {
    int m_level = 0;
    void UnpackData(int packed) { m_level = packed; }
};

class DurableSpriteInstance : public SpriteInstance {
    TYPE(DurableSpriteInstance)
public:
    static constexpr int LastLevel = int(DurableSprite::Level::LevelMax) - 1;

    // A level that doesn't exist becomes the nearest that does: it may come from a damaged profile.
    DurableSpriteInstance(Ref<DurableSprite> parent, Ref<SpriteBehaviour> behaviour, DurableSpriteData data);
    Ref<DurableSprite> Parent() const { return m_parent; }

    int GetLevel() const { return m_level; }
    int GetNextLevel() const { return std::min(m_level + 1, LastLevel); }
    static constexpr int NumLevelsThisPhase() { return 5; }
    int PositionInPhase() const { return m_level % NumLevelsThisPhase(); }
    bool IsAtMaxLevel() const { return m_level == LastLevel; }
    bool IsInEvolveLevel() const // its next step is an evolution
    {
        return m_level == DurableSprite::EvolveToTeenLevel || m_level == DurableSprite::EvolveToAdultLevel;
    }
    bool EvolvedLastLevel() const
    {
        return m_level == DurableSprite::TeenLevelStart || m_level == DurableSprite::AdultLevelStart;
    }
    bool HasEvolved() const { return m_level >= DurableSprite::TeenLevelStart; }
    bool IsChild(bool orOlder = false) const { return orOlder || !HasEvolved(); }
    bool IsTeen(bool orOlder = false) const { return HasEvolved() && (orOlder || !IsAdult()); }
    bool IsAdult(bool = false) const { return m_level >= DurableSprite::AdultLevelStart; }
    const DurableSprite::Recipe* GetEvolveRecipe() const; // of its next evolution; none for adults
    int GetAwardedXPForCurrentLevel() const;

    // Each buys one step; EvolvePayInRings only where it is an evolution.
    void Upgrade();
    void Upgrade(OnPurchaseComplete callback);
    void EvolvePayInRings(OnPurchaseComplete callback);
    // The step itself, in the writer of its payment. True: the payment is taken.
    bool CompleteUpgrade(bool success, PlayerStateWriter* writer, const VendorContext& context);

    int RingBreakdownValue() const override;
    Asset<Picture> DisplayImage() const override { return m_parent->DisplayImage(m_level); }
    Asset<Picture> DisplayImageEvolved() const override;
    Asset<Picture> ButtonImage() const override { return m_parent->ButtonImage(m_level); }
    void Reset(PlayerStateWriter& writer) override;
    int PackData() const override { return m_level; }
    int GetAbstractLevel() const override { return m_level; }

private:
    void SetLevel(int level, PlayerStateWriter& writer);
    int m_level;
    Ref<DurableSprite> m_parent;
};

} // namespace Krell
