namespace Zorv.Presentation;

/// <summary>Something that has several looks ready and wears one of them.</summary>
public interface IResourceSwitcher
{
    public void LoadDefaultPreset();

    public void LoadPresetIndex(int index);
}
