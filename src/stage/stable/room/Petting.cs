using Vorel.Audio;
using Vorel.Cameras;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora.Stage;

/// The first thing a child touches is the horse: it is glad, and says so in its own voice.
sealed class Petting : Component, ITouchable
{
    const float Gladness = 1.7f;

    [Stored] public Node m_Stand = null!;
    [Stored] public Particles m_Hearts = null!;
    TouchableComponent? touches;
    StableCharacterBehaviour? horse;
    Sound? voice;
    float still;

    public static void Make(Node signs, Node stand)
    {
        var node = new Node("OnHorse", signs) { LocalPosition = V(0, 20, 130) };
        node.Add<BoxCollider>().Size = V(300, 400, 1);
        var it = node.Add<Petting>();
        (it.m_Stand, it.m_Hearts) = (stand, Sparkles.Burst(node, "Hearts", "Heart", 0xFF5A7A, 0xFFB0C4, 6, 46, 130, 1.3f));
        it.m_Hearts.Gravity = -0.08f;
    }

    protected override void OnFirstFrame()
    {
        touches = new(this, false);
        touches.RegisterTouchComponent(TouchPriority.Lowest);
    }

    protected override void OnDestroyed() => touches?.UnregisterTouchComponent();

    /// Looks on only: the finger may turn the horse, too.
    public bool OnTouchBegan(TouchEvent touch)
    {
        Answer(touch.Position);
        return false;
    }

    public void OnTouchMoved(TouchEvent touch) { }
    public void OnTouchEnded(TouchEvent touch) { }

    void Answer(Vector2 finger)
    {
        if (horse == null)
        {
            horse = m_Stand.Find<StableCharacterBehaviour>();
            if (horse == null) return;
            voice = PayoffPieces.Sfx("VlM_MM_HorseForward_" + OwnHead.BreedOf(horse)?.Asset);
        }
        if (CameraManager.Instance.GUICamera is { } camera) m_Hearts.Node.Position = camera.FromScreen(new(finger, 0)) with { Z = m_Hearts.Node.Position.Z };
        m_Hearts.Play();
        if (Time.Now < still) return;
        still = Time.Now + Gladness;
        horse.Node.Find<Animator>()?.Pull("PositiveReaction");
        AudioManager.Instance.PlaySFX(voice);
    }
}
