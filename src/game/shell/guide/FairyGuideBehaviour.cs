using Vorel.Patterns.Observer;

namespace Velmora;

/// <summary>What the fairy does on a screen. Each screen derives its own class.</summary>
public class FairyGuideBehaviour : SubjectObserver
{
    public const string FAIRY_CONTEXT_PATH = "Prefabs/FairyGuide/FairyGuideContext";

    protected FairyGuideContext? m_FairyGuide;

    public FairyGuide? FairyGuide => m_FairyGuide?.FairyGuide;
    public Vector3 CurrentFairyPosition => FairyGuide is { } fairy ? fairy.Node.Position : Vector3.Zero;

    public virtual void Initialize()
    {
        if (m_FairyGuide != null || Resources.Load<Node>(FAIRY_CONTEXT_PATH) is not { } template) return;
        m_FairyGuide = Copy(template, Node).Get<FairyGuideContext>();
        m_FairyGuide?.Node.LocalPosition = Vector3.Zero;
    }
}
