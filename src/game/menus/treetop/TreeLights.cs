// Parts of the tree that glow, more with each stage, and rays of light between the leaves.
using VelMora.Extensions;

namespace Velmora;

public class TreePulse : Component
{
    [Stored] public string m_TransformName = "";
    [Stored] public float m_DisabledAlpha, m_Speed = 1;
    [Stored] public List<Vector2> m_Alphas = [];                                           // minimum and maximum for each stage; (0, 0) for none
    [Stored] public bool m_UseSharedMaterial = true;
    protected readonly List<PulseAlpha> m_Pulses = [];
    protected int m_ProgressionState;

    public virtual void Initialize(Node treeTransform, int stateIndex)
    {
        m_ProgressionState = stateIndex;
        m_Pulses.Clear();
        List<Node>? parts = null;
        TransformExtensions.FindAllTransformsContainingName(m_TransformName, treeTransform, ref parts);
        var alphas = m_Alphas.Count == 0 ? default : m_Alphas[Math.Min(stateIndex, m_Alphas.Count - 1)];
        foreach (var part in parts ?? [])
        {
            if (part.Get<Renderer>() is null) continue;
            part.Active = alphas.X != 0 || alphas.Y != 0;
            if (!part.Active) continue;
            if (part.Get<PulseAlpha>() is not { } pulse)
            {
                pulse = part.Add<PulseAlpha>();
                pulse.UseSharedMaterial = m_UseSharedMaterial;
                pulse.Initialize();
            }
            pulse.DisabledAlpha = m_DisabledAlpha;
            pulse.MinAlpha = alphas.X;
            pulse.MaxAlpha = alphas.Y;
            pulse.Speed = m_Speed;
            m_Pulses.Add(pulse);
        }
        Pause(false);
    }

    public virtual void Enable(bool enable)
    {
        foreach (var pulse in m_Pulses) pulse.IsEnabled = enable;
    }

    public virtual void Pause(bool pause)
    {
        foreach (var pulse in m_Pulses) pulse.IsPaused = pause;
    }
}

public class TreeRays : TreePulse
{
    [Record]
    public class sValidRayList
    {
        [Stored] public List<string> RayTransformNames = [];
    }

    public const float RAY_DEPTH = -20;

    [Stored] public List<sValidRayList> m_ValidRays = [];                                  // one entry for each stage

    public override void Enable(bool enable)
    {
        var visibleRays = m_ProgressionState < m_ValidRays.Count ? m_ValidRays[m_ProgressionState].RayTransformNames : [];
        foreach (var pulse in m_Pulses)
        {
            pulse.IsEnabled = enable && visibleRays.Contains(pulse.Node.Name);
            pulse.Node.Position = pulse.Node.Position with { Z = RAY_DEPTH };
        }
    }
}
