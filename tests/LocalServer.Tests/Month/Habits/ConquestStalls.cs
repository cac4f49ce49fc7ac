namespace Zorv.LocalServer.Tests;

/// <summary>Beside the land: a lamp for its last step, and a shelf for the shells that are found there.</summary>
internal sealed class ConquestStalls : Events
{
    public override OpenConditionContent Content => OpenConditionContent.EventContent;

    protected override IEnumerable<EventContentSeasonInfo> Seasons => Data.SeasonInfos.Where(static season => season is
    {
        EventContentType: EventContentType.Conquest,
        EventContentReleaseType: not EventContentReleaseType.MainStory,
    });

    /// <summary>The land itself has nothing to fetch.</summary>
    public override void TakeFree()
    {
    }
}
