using Vorel.Audio;
using Vorel.Flow;
using Vorel.Patterns.Observer;
using Vorel.Sprites;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using Vorel.UI.Components.Text;

namespace Velmora;

/// <summary>Explains the armor enhancements. A tap opens it: the icons of the worn pieces pulse, and a voice explains them.
/// A touch anywhere closes it.</summary>
public class ArmourLegend : Subject, ITouchable
{
    public const float SCALE_SPEED = 10, ASTERISK_OFFSET = -10;                            // SCALE_SPEED is per second
    public const string EVENT_EXPLAINED = "ARMOUR_EXPLAINED_EVENT";
    const float VoiceCooldown = 5;                                                         // seconds before the explanation is spoken again

    [Stored] public List<VorelSprite> m_ArmourIcons = [];
    [Stored] public Node? m_LegendPanel;
    [Stored] public Renderer? m_FootnoteRenderer, m_FootnoteAsterisk;
    [Stored] public bool m_HoldToShow, m_ShowOnTouchDown = true, m_HandleMultipleTouches = true, m_SwallowsTouches;
    [Stored] public TouchPriority m_TouchPriority = TouchPriority.Medium;
    [Stored] public Sound? m_TapSFX;
    readonly List<VorelSprite> m_ArmourIconsEquiped = [];
    TouchableComponent? m_TouchableComponent;
    Vector3 m_CurrentScale = Vector3.One;
    bool m_IsEnabled, m_ScalingIcons;
    double nextVoiceTime;
    Action? m_OnScaleUpDone, m_OnScaleDownBegin;

    /// <summary>True once the player has seen it.</summary>
    public bool WasShown { get; private set; }

    // While it is open, the back key closes it instead of leaving the screen.
    bool IsShowing
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (FlowManager.Current is not { } flow) return;
            if (value) flow.BackButtonReleased += Collapse;
            else flow.BackButtonReleased -= Collapse;
        }
    }

    void Collapse() => IsShowing = false;

    public Action? OnScaleUpDone { set => m_OnScaleUpDone = value; }
    public Action? OnScaleDownBegin { set => m_OnScaleDownBegin = value; }

    protected override void OnCreated()
    {
        m_TouchableComponent = new(this, m_SwallowsTouches);
        m_TouchableComponent.TouchHandler.HandleMultipleTouch = m_HandleMultipleTouches;
        m_TouchableComponent.RegisterTouchComponent(m_TouchPriority);
        foreach (var text in Node.FindAll<LocalizedText>(includeInactive: true)) text.RefreshText();
        if (m_FootnoteRenderer != null && m_FootnoteAsterisk != null)
        {
            float x = m_FootnoteRenderer.Node.Position.X - m_FootnoteRenderer.Bounds.Size.X / 2 + ASTERISK_OFFSET - m_FootnoteAsterisk.Bounds.Size.X / 2;
            m_FootnoteAsterisk.Node.Position = m_FootnoteAsterisk.Node.Position with { X = x };
        }
        IsShowing = false;
    }

    protected override void OnFirstFrame()
    {
        if (m_LegendPanel == null) return;
        if (m_LegendPanel.Find<ArmourLegendPanel>(includeInactive: true) is { } panel) panel.Initialize(this);
        Scale(0);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Collapse();
        m_TouchableComponent?.UnregisterTouchComponent();
    }

    public void SetEnabled(bool isEnabled)
    {
        m_IsEnabled = isEnabled;
        if (!isEnabled) IsShowing = false;
    }

    public void NewArmourEquiped(List<string> spriteNames)
    {
        StopArmorIconPulse();
        m_ArmourIconsEquiped.Clear();
        foreach (string name in spriteNames)
            if (m_ArmourIcons.Find(it => it.CurrentSprite == name) is { } icon) m_ArmourIconsEquiped.Add(icon);
        if (m_ScalingIcons) PulseArmourIcon();
    }

    public void PulseArmourIcon() => SetPulse(true);
    public void StopArmorIconPulse() => SetPulse(false);

    void SetPulse(bool isOn)
    {
        foreach (var icon in m_ArmourIconsEquiped)
            if (icon.Node.Get<Pulse>() is { } pulse) pulse.IsEnabled = isOn;
    }

    public virtual bool OnTouchBegan(TouchEvent touch)
    {
        if (!m_IsEnabled) return false;
        if (m_HoldToShow) IsShowing = true;
        else if (m_ShowOnTouchDown)
        {
            IsShowing = !IsShowing;
            AudioManager.Instance.PlaySFX(m_TapSFX);
        }
        if (IsShowing) Explain();
        return true;
    }

    void Explain()
    {
        WasShown = true;
        NotifyObservers(eStableFtuxStateId.FORCE_FINISH_ACTIVITY_FTUX);
        if (Time.Now < nextVoiceTime) return;
        nextVoiceTime = Time.Now + VoiceCooldown;
        foreach (var icon in m_ArmourIconsEquiped) NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_EXPLAINED, icon.CurrentSprite));
    }

    static bool HasNewTouch()
    {
        foreach (var finger in Input.Touches)
            if (finger.Phase == TouchPhase.Began) return true;
        return false;
    }

    public virtual void OnTouchEnded(TouchEvent touch)
    {
        if (m_HoldToShow) IsShowing = false;
    }

    public virtual void OnTouchMoved(TouchEvent touch) { }

    protected override void OnFrame()
    {
        if (m_LegendPanel == null) return;
        if (m_CurrentScale.X >= 1 && !m_HoldToShow && HasNewTouch()) IsShowing = false;
        if (IsShowing && m_CurrentScale.X < 1)
        {
            Scale(MathF.Min(1, m_CurrentScale.X + Time.Delta * SCALE_SPEED));
            if (m_CurrentScale.X < 1 || m_ScalingIcons) return;
            m_ScalingIcons = true;
            m_OnScaleUpDone?.Invoke();
            PulseArmourIcon();
        }
        else if (!IsShowing && m_CurrentScale.X > 0)
        {
            if (m_ScalingIcons)
            {
                m_ScalingIcons = false;
                m_OnScaleDownBegin?.Invoke();
                StopArmorIconPulse();
            }
            Scale(MathF.Max(0, m_CurrentScale.X - Time.Delta * SCALE_SPEED));
        }
    }

    void Scale(float size)
    {
        (m_CurrentScale.X, m_CurrentScale.Y) = (size, size);
        m_LegendPanel!.LocalScale = m_CurrentScale;
    }
}

/// <summary>Forwards taps on the open panel to the legend.</summary>
public class ArmourLegendPanel : Component, ITouchable
{
    [Stored] public TouchPriority m_TouchPriority = TouchPriority.Medium;
    [Stored] public bool m_HandleMultipleTouches = true, m_SwallowsTouches;
    TouchableComponent? m_TouchableComponent;
    ArmourLegend? m_Legend;

    public void Initialize(ArmourLegend armourLegend) => m_Legend = armourLegend;

    protected override void OnCreated()
    {
        m_TouchableComponent = new(this, m_SwallowsTouches);
        m_TouchableComponent.TouchHandler.HandleMultipleTouch = m_HandleMultipleTouches;
        m_TouchableComponent.RegisterTouchComponent(m_TouchPriority);
    }

    protected override void OnDestroyed() => m_TouchableComponent?.UnregisterTouchComponent();

    public virtual bool OnTouchBegan(TouchEvent touch) => m_Legend != null && m_Legend.OnTouchBegan(touch);
    public virtual void OnTouchEnded(TouchEvent touch) => m_Legend?.OnTouchEnded(touch);
    public virtual void OnTouchMoved(TouchEvent touch) { }
}
