namespace Velmora.Stage;

/// What the fairy teaches in each activity: tap a thing, then how to use it.
sealed class ActivityLessons
{
    public readonly ActivityFtuxContext Brush, Food, Decorations, Armour;
    public readonly List<ActivityFtuxState> Steps = [];
    public readonly ActivityArmorTapTrayItemState ArmourTap;
    public readonly ActivityDecorFtuxState Pinch;

    readonly Guide guide;
    readonly Shelf shelf;

    public ActivityLessons(Node root, Guide guide, Shelf shelf, Games games)
    {
        (this.guide, this.shelf) = (guide, shelf);
        Brush = Context<ActivityBrushFtuxContext>(root, "BrushContext");
        Tap<ActivityTapTrayItemState>(Brush, shelf.Brushes);
        Step<ActivityBrushFtuxState>(Brush, eStableFtuxStateId.TEACH_ACTIVITY).m_BrushAnimationLocation = new("Stroke", root) { LocalPosition = V(60, 10, -90) };

        Food = Context<ActivityFoodFtuxContext>(root, "FoodContext");
        Tap<ActivityTapTrayItemState>(Food, shelf.Food);
        var feed = Step<ActivityFoodFtuxState>(Food, eStableFtuxStateId.TEACH_ACTIVITY);
        feed.m_FoodGameController = games.Food;
        feed.m_FairyFoodItem = Ui.Picture(feed.Node, "Apple", "Apple", atlas: StableAtlas.Path).Node;
        feed.m_FairyFoodItem.Active = false;
        feed.m_EndTransform = new("Mouth", root) { LocalPosition = V(-30, 62, -90) };
        feed.m_OffsetFairyGuideItem = V(-66, 0, -70);

        Decorations = Context<ActivityDecorFtuxContext>(root, "DecorContext");
        Tap<ActivityTapTrayItemState>(Decorations, shelf.Decorations);
        Pinch = Step<ActivityDecorFtuxState>(Decorations, eStableFtuxStateId.TEACH_ACTIVITY);
        Pinch.m_PinchOffset = V(90, 90, -80);
        for (int i = 0; i < 2; i++)
        {
            var finger = Ui.Picture(Pinch.Node, "Finger" + i, "Finger", 0, 0, -80, StableAtlas.Path);
            finger.Node.LocalAngles = V(0, 0, i == 0 ? 45 : 225);
            finger.Node.Active = false;
            Pinch.m_PinchBubbles.Add(finger);
        }

        Armour = Context<ActivityArmorFtuxContext>(root, "ArmorContext");
        ArmourTap = Tap<ActivityArmorTapTrayItemState>(Armour, shelf.Armour);
        foreach (var context in (ActivityFtuxContext[])[Brush, Food, Decorations, Armour]) Step<ActivityMoveFairyOffScreenState>(context, eStableFtuxStateId.PURCHASE_ITEM);
    }

    T Context<T>(Node root, string name) where T : ActivityFtuxContext, new()
    {
        var it = new Node(name, root).Add<T>();
        (it.m_FairyGuide, it.States) = (guide.Fairy, []);
        return it;
    }

    T Step<T>(ActivityFtuxContext context, eStableFtuxStateId id) where T : ActivityFtuxState, new()
    {
        var it = new Node(typeof(T).Name, context.Node).Add<T>();
        it.m_StableFtuxStateId = id.Value;
        context.States.Add(it);
        Steps.Add(it);
        return it;
    }

    T Tap<T>(ActivityFtuxContext context, StableItemManager manager) where T : ActivityTapTrayItemState, new()
    {
        var it = Step<T>(context, eStableFtuxStateId.ITEM_IN_TRAY);
        (it.m_ScrollItemController, it.m_PulseTapHint) = (shelf.Tray, guide.Tap);
        (it.m_OffsetFairyGuide, it.m_OffsetHint) = (V(96, 120, -90), V(0, 0, -30));
        it.SubjectsList = [manager, shelf.Tray];
        return it;
    }
}
