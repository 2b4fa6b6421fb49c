namespace Vorel.Sprites;

/// <summary>A sprite whose image, alpha and visibility are driven by animated fields.</summary>
public class VorelAnimationCurveSprite : VorelSprite
{
    [Stored] public float EnabledThreshold = 0.5f;
    [Stored] public bool _isAnimatingSpriteId;
    [Stored] public float _animationSpriteId;
    [Stored] public bool _isAnimatingAlpha, _isAnimatingRenderer;
    [Stored] public float _isRendererEnabled = 1;
    protected float PrevAlpha = float.NaN;

    public bool IsAnimatingSpriteId { get => _isAnimatingSpriteId; set => _isAnimatingSpriteId = value; }
    public bool IsAnimatingAlpha { get => _isAnimatingAlpha; set => _isAnimatingAlpha = value; }
    public bool IsAnimatingRenderer { get => _isAnimatingRenderer; set => _isAnimatingRenderer = value; }
    public Renderer Renderer => MeshRenderer;

    public float AnimationSpriteId
    {
        get => _animationSpriteId;
        set
        {
            _animationSpriteId = value;
            SpriteId = (int)value;
        }
    }

    public float IsRendererEnabled
    {
        get => Renderer.Enabled ? 1 : 0;
        set
        {
            _isRendererEnabled = value;
            Renderer.Enabled = EnabledThreshold <= value;
        }
    }

    protected override void OnLateFrame()
    {
        if (_isAnimatingSpriteId) SpriteId = (int)MathF.Round(_animationSpriteId);
        if (_isAnimatingAlpha && _alpha != PrevAlpha)
        {
            PrevAlpha = _alpha;
            SetAlpha(_alpha);
        }
        if (_isAnimatingRenderer) Renderer.Enabled = EnabledThreshold <= _isRendererEnabled;
    }
}
