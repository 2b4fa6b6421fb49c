using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.UI.Scrollers;

namespace Velmora;

/// <summary>The ten horses in their order: those still to win first, the cheapest before the others.</summary>
public class CarouselScrollData : ScrollData
{
    public const string CONFIG_KEY_CHARACTER_ORDER = "CharacterCarouselOrder";

    [Stored] public ApplyProgressionShader? m_ProgressionShaderController;
    static List<eCharacterId> m_CharacterOrderList = [];

    static CarouselScrollData() => Statics.OnReset(() => m_CharacterOrderList = []);

    public override void Initialization(bool forceInitialized)
    {
        if (IsInitialized && !forceInitialized) return;
        base.Initialization(forceInitialized);
        ReadOrder();
        for (int i = 0; i < ComponentList.Count; i++)
            if (ComponentList[i] is CarouselScrollDataItem item) item.Initialize(i);
        ComponentList = [.. ComponentList.Order(Comparer<ScrollDataItem>.Create(SortByLocked))];    // equal ones keep their order
        m_ProgressionShaderController?.Initialize(CustomAchievementManager.Instance.GetProgressionState());
    }

    public static int SortByLocked(ScrollDataItem x, ScrollDataItem y)
    {
        if (x is not CarouselScrollDataItem a || y is not CarouselScrollDataItem b) return 0;
        return Compare(a.CharacterId, b.CharacterId);
    }

    /// <summary>These horses as they stand in the menu.</summary>
    public static IEnumerable<eCharacterId> InOrder(IEnumerable<eCharacterId> horses)
    {
        ReadOrder();
        return horses.Order(Comparer<eCharacterId>.Create(Compare));
    }

    static void ReadOrder() => m_CharacterOrderList = ConfigurationLists.Named<eCharacterId>(CONFIG_KEY_CHARACTER_ORDER);

    static int Compare(eCharacterId a, eCharacterId b)
    {
        bool isLockedA = StoreExtensions.IsItemLocked(a), isLockedB = StoreExtensions.IsItemLocked(b);
        if (isLockedA != isLockedB) return isLockedA ? -1 : 1;
        return isLockedA ? StoreExtensions.GetEmberCost(a).CompareTo(StoreExtensions.GetEmberCost(b))
            : m_CharacterOrderList.IndexOf(a).CompareTo(m_CharacterOrderList.IndexOf(b));
    }

    /// <summary>They are all there at all times.</summary>
    public override void SetComponentVisible(ScrollDataItem? dataItem, bool visible) { }
}

/// <summary>Follows sideways at its own pace: far things slower, near ones quicker.</summary>
public class CarouselParallaxLayer : Component
{
    static readonly Vector3 CENTER = Vector3.Zero;

    [Stored] public float m_Parallax;
    [Stored] public Node? m_Anchor;
    Vector3 m_Position;

    public void Initialize(Node? anchor)
    {
        m_Anchor = anchor;
        m_Position = Node.Position;
    }

    protected override void OnLateFrame()
    {
        if (m_Anchor != null) Node.Position = m_Position with { X = (m_Anchor.Position.X - CENTER.X) * m_Parallax };
    }
}
