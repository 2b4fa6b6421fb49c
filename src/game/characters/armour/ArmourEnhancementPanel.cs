using Vorel.Patterns.Observer;
using Vorel.Sprites;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>Shows one icon for each armor piece that the horse wears, with its enhancement. Slides in with the armor activity only.</summary>
public class ArmourEnhancementPanel : Observer
{
    public const float SCALE_UP_TIME = 0.5f;

    public static readonly IReadOnlyDictionary<eArmourId.eEnhancement, string> ENHANCEMENT_TO_SPRITE = new Dictionary<eArmourId.eEnhancement, string>
    {
        [eArmourId.eEnhancement.EMBER] = "Enhancement_Ember", [eArmourId.eEnhancement.HEART] = "Enhancement_Heart",
        [eArmourId.eEnhancement.PETAL] = "Enhancement_Petal", [eArmourId.eEnhancement.POWERUP] = "Enhancement_Powerup",
    };

    [Stored] public ArmourLegend m_ArmourLegend = null!;
    [Stored] public UIPanel m_UIPanel = null!;
    [Stored] public List<VorelSprite> m_EnhancementSlots = [];
    readonly List<string> m_EnhancementSlotSpriteNames = [];
    Action<bool>? m_OnPanelAnimationComplete;
    CharacterData? m_CharacterData;
    bool m_CanShow;

    protected override void OnCreated()
    {
        m_UIPanel.PanelAnimationComplete += OnPanelAnimationComplete;
        m_ArmourLegend.OnScaleDownBegin = StopIconPulse;
        m_ArmourLegend.OnScaleUpDone = PulseIcons;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_UIPanel.PanelAnimationComplete -= OnPanelAnimationComplete;
        (m_ArmourLegend.OnScaleDownBegin, m_ArmourLegend.OnScaleUpDone) = (null, null);
        m_CharacterData?.UnregisterObserver(this);
    }

    public virtual void Initialize(CharacterData? characterData)
    {
        if (characterData is null) return;
        m_CharacterData = characterData;
        m_CharacterData.RegisterObserver(this);
        OnDataUpdated();
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (args is CharacterData.EVENT_DATA_UPDATED) OnDataUpdated();
    }

    public virtual void Enable(Action<bool>? onComplete)
    {
        m_CanShow = true;
        if (m_CharacterData is { EquippedArmours.Count: > 0 }) Show(onComplete);
        else onComplete?.Invoke(false);
    }

    /// <summary>With immediate, onComplete is never called.</summary>
    public virtual void Disable(bool immediate, Action<bool>? onComplete)
    {
        m_CanShow = false;
        if (immediate) HideImmediate();
        else Hide(isHidden =>
        {
            SetEnableEnhancements(false);
            onComplete?.Invoke(isHidden);
        });
    }

    public void Show(Action<bool>? onComplete)
    {
        if (!m_CanShow) return;
        SetEnableEnhancements(true);
        m_ArmourLegend.SetEnabled(true);
        if (!m_UIPanel.IsHidden)
        {
            onComplete?.Invoke(false);
            return;
        }
        m_OnPanelAnimationComplete = onComplete;
        m_UIPanel.Show();
    }

    public void Hide(Action<bool>? onComplete)
    {
        if (m_UIPanel.IsHidden)
        {
            onComplete?.Invoke(true);
            return;
        }
        m_ArmourLegend.SetEnabled(false);
        m_OnPanelAnimationComplete = onComplete;
        m_UIPanel.Hide();
    }

    public void HideImmediate() => m_UIPanel.HideImmediate(true);

    void OnPanelAnimationComplete(bool isHidden) => Pending.Take(ref m_OnPanelAnimationComplete)?.Invoke(isHidden);

    public virtual void OnDataUpdated()
    {
        m_EnhancementSlotSpriteNames.Clear();
        var worn = m_CharacterData?.EquippedArmours ?? [];
        for (int i = 0; i < m_EnhancementSlots.Count; i++)
        {
            var slot = m_EnhancementSlots[i];
            string? icon = i < worn.Count ? ENHANCEMENT_TO_SPRITE.GetValueOrDefault(eArmourId.GetArmourEnhancement(worn[i])) : null;
            slot.Node.Active = icon is not null;
            if (icon is null) continue;
            slot.SwitchSprite(icon);
            if (!m_EnhancementSlotSpriteNames.Contains(icon)) m_EnhancementSlotSpriteNames.Add(icon);
        }
        m_ArmourLegend.NewArmourEquiped(m_EnhancementSlotSpriteNames);
        if (worn.Count > 0) Show(null);
        else Hide(_ => m_UIPanel.Node.Active = false);
    }

    public void SetEnableEnhancements(bool isActive) => (m_UIPanel.Node.Active, m_ArmourLegend.Node.Active) = (isActive, isActive);
    public void PulseIcons() => SetPulse(true);
    public void StopIconPulse() => SetPulse(false);

    void SetPulse(bool isOn)
    {
        foreach (var slot in m_EnhancementSlots)
            if (slot.MeshRenderer.Enabled && slot.Node.Get<Pulse>() is { } pulse) pulse.IsEnabled = isOn;
    }

    public void HideSprites()
    {
        foreach (var slot in m_EnhancementSlots) slot.MeshRenderer.Enabled = false;
    }

    public void ShowNextEnhancementSprite(eArmourId.eEnhancement enhancement)
    {
        string icon = ENHANCEMENT_TO_SPRITE[enhancement];
        if (m_EnhancementSlots.Find(it => it.CurrentSprite == icon && !it.MeshRenderer.Enabled) is not { } slot) return;
        slot.Node.LocalScale = Vector3.Zero;
        slot.MeshRenderer.Enabled = true;
        Tween.Scale(slot.Node, Vector3.One, SCALE_UP_TIME).With(Ease.OutBack);
    }
}
