namespace Zorv.Accounts;

/// <summary>Stages that are open for a limited time.</summary>
public sealed class LimitedStageObject : StageProgress;
