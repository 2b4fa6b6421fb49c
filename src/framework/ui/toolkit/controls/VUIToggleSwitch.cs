using Engine.Canvases;
using Vorel.Colors;

namespace Vorel.UI;

/// <summary>A toggle with a knob that slides between two ends while the background changes color.</summary>
public class VUIToggleSwitch : VUIToggle
{
    [Stored] public VUIImage? _background, _foreground;
    [Stored] public Node? _offPositionAnchor, _onPositionAnchor, _stateIndicator;
    [Stored] public Ease _easeType = Ease.InQuad;
    [Stored] public float _animationDuration;
    [Stored] public Color _backgroundColorActive, _backgroundColorInactive;
    bool _isInitialized, _wasOnInAwake;
    float ratio;

    public bool ShouldStyleBackground => VUIStyleResource.ShouldStyleBackground(ActiveStyleMask);

    protected override void OnCreated()
    {
        SetStyle(_style);
        _wasOnInAwake = IsOn;
        if (Node.Get<ToggleGroup>() is { } group) group.AllowsNone = true;
        SetIndicatorPosition(GetTargetPosition(), true);
    }

    protected override void OnFirstFrame() => _isInitialized = IsOn == _wasOnInAwake;

    public override void OnValueChanged(bool value)
    {
        base.OnValueChanged(value);
        SetIndicatorPosition(GetTargetPosition(), !_isInitialized);
        _isInitialized = true;
    }

    public override void SetStyle(VUIStyleResource? style)
    {
        base.SetStyle(style);
        if (style == null || !ShouldStyleBackground) return;
        (_backgroundColorActive, _backgroundColorInactive) = (style.ToggleSwitchColors.Normal, style.ToggleSwitchColors.Disabled);
        SetForegroundColor(style.NeutralColor);
        UpdateBackgroundColor();
    }

    public Vector3 GetTargetPosition() => (IsOn ? _onPositionAnchor : _offPositionAnchor)?.Position ?? Vector3.Zero;

    public void SetIndicatorPosition(Vector3 position, bool isInstant)
    {
        if (_stateIndicator == null) return;
        Tween.KillAll(this);
        if (isInstant)
        {
            _stateIndicator.Position = position;
            UpdateBackgroundColor();
            return;
        }
        ratio = IsOn ? 0 : 1;
        Tween.Value(this, () => ratio, UpdateInterpolation, 1 - ratio, _animationDuration).With(_easeType);
    }

    public void UpdateInterpolation(float ratio)
    {
        this.ratio = ratio = Math.Clamp(ratio, 0, 1);
        if (ShouldStyleBackground) SetBackgroundColor(Color.Lerp(_backgroundColorInactive, _backgroundColorActive, ratio));
        if (_stateIndicator != null && _offPositionAnchor != null && _onPositionAnchor != null)
            _stateIndicator.Position = Vector3.Lerp(_offPositionAnchor.Position, _onPositionAnchor.Position, ratio);
    }

    public void UpdateBackgroundColor()
    {
        if (ShouldStyleBackground) SetBackgroundColor(GetTargetBackgroundColor());
    }

    public Color GetTargetBackgroundColor() => IsOn ? _backgroundColorActive : _backgroundColorInactive;
    public void SetBackgroundColor(Color color) { if (_background != null) _background.Color = color; }
    public void SetForegroundColor(Color color) { if (_foreground != null) _foreground.Color = color; }

    public void DarkenHighlightedStates()
    {
        var colors = Colors.Copy();
        colors.Hovered = _backgroundColorInactive.Darken(0.5f);
        Colors = colors;
    }
}
