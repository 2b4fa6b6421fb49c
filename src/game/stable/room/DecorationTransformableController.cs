using Velmora.Analytics;
using Vorel.Audio;
using Vorel.TouchInput;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora;

/// <summary>A decoration that can be moved and resized, with its own default position and sound.</summary>
public class DecorationTransformableController : TransformableController
{
    public const string TELEMETRY_TOUCH_ENDED = "touch_ended";

    [Stored] public DecorationStickerOnStageManager.eStickerType m_StickerType;
    [Stored] public Vector2 m_TapPosition;
    [Stored] public Vector3 m_TapScale = Vector3.One;
    [Stored] public float m_TapRotation;
    [Stored] public Sound? m_DecorationSFXStart, m_DecorationSFX, m_DecorationSFXEnd;
    string m_SFXTag = "";
    Vector2 m_StartPosition;

    /// <summary>Local offset from its own position, which keeps it inside a narrower window.</summary>
    public Vector3 WindowOffset;

    static bool m_DecorSFXTagSuffix;
    static DecorationTransformableController() => Statics.OnReset(() => m_DecorSFXTagSuffix = false);

    public Vector2 TapPosition => m_TapPosition;
    public Vector3 TapScale => m_TapScale;
    public float TapRotation => m_TapRotation;

    protected override void OnCreated()
    {
        m_SFXTag = Node.Name + (m_DecorSFXTagSuffix ? "True" : "False");
        m_DecorSFXTagSuffix = !m_DecorSFXTagSuffix;
        base.OnCreated();
    }

    protected override void OnDestroyed()
    {
        if (AudioManager.Current is { } audio && audio.IsLoopingSFXOn(m_SFXTag)) audio.RemoveLoopingSFX(m_SFXTag);    // the stable closes
        base.OnDestroyed();
    }

    public override bool OnTouchBegan(TouchEvent touch)
    {
        m_StartPosition = touch.Position;
        return base.OnTouchBegan(touch);
    }

    public override void OnTouchMoved(TouchEvent touch)
    {
        if (!IsEnabled) return;
        if (IsDraggable && Camera != null)
        {
            _currentTouchedPosition = WorldPoint(touch);
            Node.Position = new(_currentTouchedPosition.X + Offset.X, _currentTouchedPosition.Y + Offset.Y, Node.Position.Z + Offset.Z);
        }
        DraggableObject?.OnTouchMoved(touch);
        NotifyObservers(TransformableTouchStates.TouchMove);
    }

    public override void OnTouchEnded(TouchEvent touch)
    {
        base.OnTouchEnded(touch);
        Telemetry.RoomDecoration_Steps(TELEMETRY_TOUCH_ENDED, Node.Name.Replace("(Clone)", "", StringComparison.Ordinal),
            touch.Position.AlmostEquals(m_StartPosition) ? "False" : "True");
    }

    public void PlayLoopingSFX()
    {
        if (m_DecorationSFXStart != null && AudioManager.Current is { } audio && !audio.IsLoopingSFXOn(m_SFXTag))
            audio.PlayLoopingSFX(m_SFXTag, m_DecorationSFXStart, m_DecorationSFX, m_DecorationSFXEnd, 1, false);
    }

    public void PlayOneShotSFX()
    {
        if (m_DecorationSFXStart == null && m_DecorationSFX != null) AudioManager.Current?.PlaySFX(m_DecorationSFX);
    }

    public void StopLoopingSFX() => AudioManager.Current?.StopLoopingSFX(m_SFXTag, false);
}
