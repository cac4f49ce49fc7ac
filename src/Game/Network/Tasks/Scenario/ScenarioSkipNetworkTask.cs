namespace Zorv.Network;

public sealed class ScenarioSkipNetworkTask : SessionTask<ScenarioSkipRequest, ScenarioSkipResponse>
{
    /// <summary>The group that was skipped.</summary>
    public long Id { get; set; }

    /// <summary>How far the player had watched.</summary>
    public int SkipPointCount { get; set; }

    protected override bool IsQuiet => true;

    protected override ScenarioSkipRequest BuildRequest() => new() { ScriptGroupId = Id, SkipPointScriptCount = SkipPointCount };
}
