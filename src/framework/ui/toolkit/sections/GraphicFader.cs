using Engine.Canvases;

namespace Vorel.UI;

/// <summary>Fades several graphics together. Invisible ones ignore taps.</summary>
public class GraphicFader : Component
{
    [Stored] public Graphic?[] _targetGraphics = [];
    [Stored] public Ease _easeInType = Ease.InQuad, _easeOutType = Ease.OutQuad;
    [Stored] public bool _isVisibleOnAwake = true, _toggleRaycastTarget = true;
    [Stored] public float _easeInDuration = 0.25f, _easeOutDuration = 0.25f, _maxAlpha = 1, _minAlpha;

    protected override void OnFirstFrame()
    {
        if (_isVisibleOnAwake) return;
        SetAlpha(_minAlpha);
        if (_toggleRaycastTarget) SetTargetGraphicRaycastsEnabled(false);
    }

    protected override void OnDestroyed() => Tween.KillAll(this);

    public void FadeIn() => CrossFadeAlpha(_maxAlpha, _easeInDuration, _easeInType, () => { if (_toggleRaycastTarget) SetTargetGraphicRaycastsEnabled(true); });
    public void FadeOut() => CrossFadeAlpha(_minAlpha, _easeOutDuration, _easeOutType, () =>
    {
        if (_toggleRaycastTarget) SetTargetGraphicRaycastsEnabled(false);
    });

    public void CrossFadeAlpha(float targetAlpha, float duration, Ease easeType, Action? onComplete)
    {
        Tween.KillAll(this);
        Tween.Value(this, GetAlpha, SetAlpha, targetAlpha, duration).With(easeType).OnComplete(() => onComplete?.Invoke());
    }

    public float GetAlpha()
    {
        foreach (var it in _targetGraphics) if (it != null) return it.Color.A;
        return 0;
    }

    public void SetAlpha(float alpha)
    {
        foreach (var it in _targetGraphics) if (it != null) it.Color = it.Color with { A = alpha };
    }

    public void SetTargetGraphicRaycastsEnabled(bool isEnabled)
    {
        foreach (var it in _targetGraphics) if (it != null) it.IsHitTestable = isEnabled;
    }
}
