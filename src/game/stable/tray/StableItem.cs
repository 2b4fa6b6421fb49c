using System.Globalization;
using Vorel.Sprites;
using Vorel.UI.Components.Text;
using Vorel.UI.Scrollers;

namespace Velmora;

/// <summary>Shows an item on the shelf: its sprite, and its price or check mark.</summary>
public class StableItem : Component
{
    public const float WIDE_SCREEN = 1.6f, PRICE_ICON_OFFSET = 15;

    [Stored] public float m_SelectedAlpha = 0.5f, m_ScaleDuration = 0.4f;
    [Stored] public Node? m_EmberAmount, m_CheckMark, m_NonDraggedItems, m_Item, m_ScaledItems;
    [Stored] public List<Renderer> m_ItemRenderers = [];
    [Stored] public FlatCollider? m_Collider;
    [Stored] public Vector3 m_DragScaleIphone = new(1.3f, 1.3f, 1), m_ScaleAmount = new(1.2f, 1.2f, 1);
    [Stored] public Particles? m_Particles;
    [Stored] public List<VorelSprite> m_ItemSprites = [];
    List<VorelSprite>? m_Sprites;
    BoundedText[]? m_EmberCosts;

    public Node? Item => m_Item;
    public List<VorelSprite> ItemSprites => m_ItemSprites;
    Node ScaledNode => m_ScaledItems != null ? m_ScaledItems : Node;

    public void SetEmberAmount(bool isPurchased, int amount)
    {
        if (!isPurchased) WritePrice(amount.ToString(CultureInfo.InvariantCulture));
        m_EmberAmount?.Active = !isPurchased;
        m_CheckMark?.Active = false;
    }

    void WritePrice(string price)
    {
        if (m_EmberAmount == null) return;
        m_EmberCosts ??= m_EmberAmount.FindAll<BoundedText>(includeInactive: true);
        foreach (var text in m_EmberCosts) text.UpdateText(price);
        if (m_EmberCosts.Length > 0) return;
        Log.Warning("Not using bounded texts!");
        if (m_EmberAmount.Find<VorelSprite>(true) is not { } icon || m_EmberAmount.Find<WorldText>(true) is not { } label) return;
        label.Text = price;
        icon.Node.Position = icon.Node.Position with { X = label.Bounds.Min.X - PRICE_ICON_OFFSET };
    }

    public void FillSpriteList() => m_Sprites = [.. Node.FindAll<VorelSprite>(includeInactive: true)];

    public virtual void ChangeContainerAlpha(float alpha)
    {
        if (m_Sprites == null) FillSpriteList();
        foreach (var sprite in m_Sprites!)
            sprite?.Alpha = alpha;
    }

    public virtual void UnlockSequence()
    {
        ChangeContainerAlpha(1);
        m_EmberAmount?.Active = false;
        m_CheckMark?.Active = false;
    }

    public void UnlockScaleUp()
    {
        Tween.Scale(ScaledNode, m_ScaleAmount, m_ScaleDuration).With(Ease.InOutQuad).OnComplete(UnlockScaleDown);
        m_Particles?.Play();
    }

    void UnlockScaleDown() => Tween.Scale(ScaledNode, Vector3.One, m_ScaleDuration).With(Ease.InOutQuad);

    public virtual void ItemSelectedPurchased()
    {
        ChangeContainerAlpha(m_SelectedAlpha);
        if (m_CheckMark != null)
        {
            m_CheckMark.Active = true;
            foreach (var sprite in m_CheckMark.FindAll<VorelSprite>(true)) sprite.Alpha = 1;
        }
        if (m_Particles is { IsPlaying: true }) m_Particles.Stop();
    }

    public virtual void ItemSelectedNotPurchased() => ChangeContainerAlpha(m_SelectedAlpha);

    public virtual void UnSelectItem()
    {
        ChangeContainerAlpha(1);
        m_CheckMark?.Active = false;
        Node.LocalScale = Vector3.One;
    }

    /// <summary>Shows the item without price or check mark while it is dragged, and enlarged on wide screens.</summary>
    public void ItemDragged()
    {
        m_NonDraggedItems?.Active = false;
        Node.LocalScale = (float)Host.Width / Host.Height > WIDE_SCREEN ? m_DragScaleIphone : Vector3.One;  // it was pressed, and thus smaller
        ChangeContainerAlpha(1);
    }

    public virtual void ResizeColliderForSelection()
    {
        if (m_Collider == null) return;
        m_Collider.Enabled = true;
        ResizeCollider(m_Collider, m_ItemRenderers, Vector3.Zero, Vector4.Zero);
    }

    /// <summary>boundEdgesBuffer: left, right, top, bottom.</summary>
    public static void ResizeCollider(Collider? collider, IReadOnlyList<Renderer> renderers, Vector3 minBounds, Vector4 boundEdgesBuffer)
    {
        if (collider is not { Enabled: true }) return;
        Bounds? combined = null;
        foreach (var renderer in renderers)
        {
            if (renderer == null || renderer is Particles) continue;
            if (combined is { } extended)
            {
                extended.Include(renderer.Bounds);
                combined = extended;
            }
            else combined = renderer.Bounds;
        }
        var (bounds, edge) = (combined ?? collider.Bounds, boundEdgesBuffer);
        bounds.Size = Vector3.Max(minBounds, bounds.Size + new Vector3(edge.X + edge.Y, edge.Z + edge.W, 0));
        bounds.Center += new Vector3((edge.Y - edge.X) / 2, (edge.Z - edge.W) / 2, 0);
        ResizeColliderTo(collider, bounds, Vector2.Zero);
    }

    public static void ResizeColliderTo(Collider? collider, Bounds bounds, Vector2 positionOffset)
    {
        if (collider is not FlatCollider flat)
        {
            Log.Warning("TouchableItem: Can't resize anything else than a BoxCollider2D");
            return;
        }
        Vector3 scale = flat.Node.WorldScale, offset = (bounds.Center - flat.Node.Position) / scale, size = bounds.Size / scale;
        flat.Offset = positionOffset + new Vector2(offset.X, offset.Y);
        flat.Size = new(size.X, size.Y);
    }

    public void MoveItemForSelection(ItemContainer container)
    {
        if (m_Collider == null || Item is not { } item) return;
        item.LocalPosition = Vector3.Zero;
        Node.Position = container.CurrentTouchedPosition with { Z = Node.Position.Z };
    }
}
