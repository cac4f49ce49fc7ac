/*
 * Tells the server which scenario is being entered; the answer changes nothing here.
 */
namespace Zorv.Network;

public sealed class ScenarioEnterNetworkTask : SessionTask<ScenarioEnterRequest, ScenarioEnterResponse>
{
    public long ScenarioModeId { get; set; }

    protected override ScenarioEnterRequest BuildRequest() => new() { ScenarioId = ScenarioModeId };
}
