namespace Zorv.ContentBuilder;

/// Everything that is drawn, cut into pieces that can be made side by side and kept apart.
public static class ArtGroups
{
    public static IEnumerable<ArtGroup> All()
    {
        yield return new("interface", "", output => Atlas.Write(output, Widgets.All().Concat(Icons.All())));
    }
}
