using Vorel.Sprites;

namespace Velmora.Stage;

/// <summary>What the fairy teaches in each activity: tap an item, then how to use it.</summary>
sealed class ActivityLessons
{
    public readonly ActivityFtuxContext Brush, Food, Decorations, Armour;
    public readonly List<ActivityFtuxState> States = [];
    public readonly Node Mouth, Dirt;
    public readonly ActivityArmorTapTrayItemState ArmourTap;
    public readonly ActivityDecorFtuxState Pinch;
    public readonly ActivityEnergyMeterFtuxState Meter;
    public readonly ActivityPointAtObjectState Legend;

    readonly StableGuide guide;
    readonly Shelf shelf;

    public ActivityLessons(Node root, StableGuide guide, Shelf shelf, StableGames games)
    {
        (this.guide, this.shelf) = (guide, shelf);
        Brush = AddContext<ActivityBrushFtuxContext>(root, "BrushContext");
        SetFallbackVoiceover(AddTapState<ActivityTapTrayItemState>(Brush), VoiceoverResourcesData.FTUX_04_GROOMING);
        var stroke = AddState<ActivityBrushFtuxState>(Brush, eStableFtuxStateId.TEACH_ACTIVITY);
        stroke.m_BrushAnimationLocation = Dirt = DirtMarker.Make(root, games.Brush);
        var rub = SetVoiceover(AddState<ActivityFtuxState>(Brush, eStableFtuxStateId.DRAGGING_ITEM), VoiceoverResourcesData.FTUX_06_GROOMING_DONE);
        (rub.m_WaitForVoToEndFtux, rub.m_PlayVOOnce) = (true, true);         // when the last dust is gone

        Food = AddContext<ActivityFoodFtuxContext>(root, "FoodContext");
        Food.m_BeginningFtuxStateId = eStableFtuxStateId.EXPLAIN_HAPPINESS_METER;
        Meter = SetVoiceover(AddState<ActivityEnergyMeterFtuxState>(Food, eStableFtuxStateId.EXPLAIN_HAPPINESS_METER), VoiceoverResourcesData.FTUX_07_ENERGY);
        (Meter.m_StateAfterVOIsDone, Meter.m_WaitTimeForNoVo) = (eStableFtuxStateId.ITEM_IN_TRAY, 0.5f);
        SetFallbackVoiceover(AddTapState<ActivityTapTrayItemState>(Food), VoiceoverResourcesData.FTUX_08_FEEDING);
        var feed = AddState<ActivityFoodFtuxState>(Food, eStableFtuxStateId.TEACH_ACTIVITY);
        feed.m_FoodGameController = games.Food;
        feed.m_FairyFoodItem = Ui.Sprite(feed.Node, "Apple", "Apple", atlas: StableAtlas.Path).Node;
        feed.m_FairyFoodItem.Active = false;
        feed.m_FairyFoodItem.Add<CurrentFruitSprite>().Game = games.Food;
        feed.m_EndTransform = Mouth = new("Mouth", root) { LocalPosition = V(-30, 62, -90) };
        feed.m_OffsetFairyGuideItem = V(-66, 0, -70);

        Decorations = AddContext<ActivityDecorFtuxContext>(root, "DecorContext");
        SetFallbackVoiceover(AddTapState<ActivityTapTrayItemState>(Decorations), VoiceoverResourcesData.FTUX_11_ROOM_DECOR);
        Pinch = AddState<ActivityDecorFtuxState>(Decorations, eStableFtuxStateId.TEACH_ACTIVITY);
        Pinch.m_PinchOffset = V(126, 28, -80);                      // nearly level, because items on the floor are close to the shelf
        Pinch.m_MinHeight = -140;
        for (int i = 0; i < 2; i++)
        {
            var finger = Ui.Sprite(Pinch.Node, "Finger" + i, "Finger", 0, 0, -80, StableAtlas.Path);
            var hint = finger.Node.Add<ResizeHint>();
            (hint.Icon, hint.Enlarges) = (finger, i == 0);
            finger.Node.Active = false;
            Pinch.m_PinchBubbles.Add(finger);
        }

        Armour = AddContext<ActivityArmorFtuxContext>(root, "ArmorContext");
        ArmourTap = AddTapState<ActivityArmorTapTrayItemState>(Armour);
        SetFallbackVoiceover(ArmourTap, VoiceoverResourcesData.FTUX_13_ARMOR);
        // "Let's try it on a ride" asks for nothing else. What armor does is only explained to a player who lingers.
        var ride = AddPointState(eStableFtuxStateId.TEACH_ACTIVITY, 5);
        (ride.m_FairyPosition, ride.m_PulseHintLocation) = (guide.Hints.m_PlayButtonFairyAnchor, guide.Hints.m_PlayButtonPulseAnchor);
        Legend = SetVoiceover(AddPointState(ArmourHintManager.EXPLAIN_ARMOUR, 10), VoiceoverResourcesData.FTUX_15_ENHANCE_DOCK);
        AddState<ActivityFoodEndFtuxState>(Armour, eStableFtuxStateId.ACTIVITY_COMPLETE);
        (Brush.m_GameController, Food.m_GameController) = (games.Brush, games.Food);
    }

    ActivityPointAtObjectState AddPointState(string id, float seconds)
    {
        var it = AddState<ActivityPointAtObjectState>(Armour, id);
        (it.m_StateAfterVOIsDone, it.m_WaitTimeForNoVo, it.m_UsePulse, it.m_PulseHint) = (eStableFtuxStateId.ACTIVITY_COMPLETE, seconds, true, guide.TapHint);
        return it;
    }

    T AddContext<T>(Node root, string name) where T : ActivityFtuxContext, new()
    {
        var it = new Node(name, root).Add<T>();
        it.m_FairyGuide = guide.Fairy;
        it.States = [];
        return it;
    }

    T AddState<T>(ActivityFtuxContext context, string id) where T : ActivityFtuxState, new()
    {
        var it = new Node(typeof(T).Name, context.Node).Add<T>();
        it.m_StableFtuxStateId = id;
        context.States.Add(it);
        States.Add(it);
        return it;
    }

    static T SetVoiceover<T>(T state, string line) where T : ActivityFtuxState
    {
        (state.m_VoString, state.m_VOName) = (ActivityPointAtObjectState.POINT_AT_OBJECT_STATE_VO, line);
        return state;
    }

    // The first time, the stable says the line itself. Without this, a player who left early and comes back would see the fairy point in silence.
    static void SetFallbackVoiceover(ActivityTapTrayItemState state, string line) => SetVoiceover(state, line).m_PlayVOOnce = state.m_WaitsForSilence = true;

    T AddTapState<T>(ActivityFtuxContext context) where T : ActivityTapTrayItemState, new()
    {
        var it = AddState<T>(context, eStableFtuxStateId.ITEM_IN_TRAY);
        it.m_ScrollItemController = shelf.Tray;
        it.m_PulseTapHint = guide.TapHint;
        (it.m_OffsetFairyGuide, it.m_OffsetHint) = (V(96, 120, -90), V(0, 0, -30));
        return it;
    }
}

/// <summary>Shows the waiting fruit in the fairy's hands.</summary>
sealed class CurrentFruitSprite : Component
{
    [Stored] public FoodGameController Game = null!;

    protected override void OnEnabled()
    {
        foreach (var (id, spriteName, _) in Fruits.All)
            if (id == Game.CurrentItemId) Node.Get<VorelSprite>()!.SwitchSprite(spriteName);
    }
}
