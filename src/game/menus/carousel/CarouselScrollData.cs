using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.UI.Scrollers;

namespace Velmora;

/// <summary>The ten horses in carousel order: locked ones first, cheapest to most expensive, then the others.</summary>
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
        ComponentList = [.. ComponentList.Order(Comparer<ScrollDataItem>.Create(SortByLocked))];    // stable sort
        m_ProgressionShaderController?.Initialize(CustomAchievementManager.Instance.GetProgressionState());
    }

    public static int SortByLocked(ScrollDataItem x, ScrollDataItem y)
    {
        if (x is not CarouselScrollDataItem a || y is not CarouselScrollDataItem b) return 0;
        return Compare(a.CharacterId, b.CharacterId);
    }

    /// <summary>Sorts the horses as on the carousel.</summary>
    public static IEnumerable<eCharacterId> InOrder(IEnumerable<eCharacterId> horses)
    {
        ReadOrder();
        return horses.Order(Comparer<eCharacterId>.Create(Compare));
    }

    static void ReadOrder() => m_CharacterOrderList = ConfigurationLists.ReadEnums<eCharacterId>(CONFIG_KEY_CHARACTER_ORDER);

    static int Compare(eCharacterId a, eCharacterId b)
    {
        bool isLockedA = StoreExtensions.IsItemLocked(a), isLockedB = StoreExtensions.IsItemLocked(b);
        if (isLockedA != isLockedB) return isLockedA ? -1 : 1;
        return isLockedA ? StoreExtensions.GetEmberCost(a).CompareTo(StoreExtensions.GetEmberCost(b))
            : m_CharacterOrderList.IndexOf(a).CompareTo(m_CharacterOrderList.IndexOf(b));
    }

    /// <summary>Does nothing: all horses are always present.</summary>
    public override void SetComponentVisible(ScrollDataItem? dataItem, bool visible) { }
}

/// <summary>Parallax layer: follows the anchor sideways, slower if it is far and faster if it is near.</summary>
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
