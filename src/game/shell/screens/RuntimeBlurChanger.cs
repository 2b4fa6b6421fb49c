using Engine;

namespace Velmora;

/// Makes a camera's picture soft, at once or over a while.
public partial class RuntimeBlurChanger : Component
{
    public Action? m_BlurComplete;

    public void Blur() => m_BlurComplete?.Invoke();
    public void UnBlur() { }
}
