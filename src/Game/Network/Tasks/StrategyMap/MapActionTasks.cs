namespace Zorv.Network;

public abstract class DeployEchelonMessage(List<HexaUnit>? deployedEchelons, bool positionChange) : NetworkResponseMessage
{
    public List<HexaUnit>? DeployedEchelons { get; } = deployedEchelons;

    public bool PositionChange { get; } = positionChange;
}

public abstract class DeployEchelonTask<TRequest, TResponse>
    : StrategyMapTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    public List<HexaUnit>? DeployedEchelons { get; set; }

    /// <summary>Teams that stand there already change places. For listeners of the message.</summary>
    public bool PositionChange { get; set; }

    protected override void LeaveMap() => LeaveMapFrom(nameof(UIFormation));
}

public abstract class WithdrawEchelonMessage(object? unitVisual) : NetworkResponseMessage
{
    public object? UnitVisual { get; } = unitVisual;
}

public abstract class WithdrawEchelonTask<TRequest, TResponse>
    : StrategyMapTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    public List<long>? WithdrawEchelonEntityId { get; set; }

    /// <summary>What stands for the team on the map. For listeners of the message.</summary>
    public object? UnitVisual { get; set; }

    protected override void LeaveMap() => LeaveMapFrom(null);
}

public abstract class MapMoveMessage<TResponse>(TResponse response, HexaUnit? unit, HexLocation destPosition, HexLocation inputPosition)
    : AnswerMessage<TResponse>(WebAPIErrorCode.None, response)
    where TResponse : ResponsePacket
{
    public HexaUnit? Unit { get; } = unit;

    public HexLocation DestPosition { get; } = destPosition;

    public HexLocation InputPosition { get; } = inputPosition;
}

public abstract class MapMoveTask<TRequest, TResponse>
    : StrategyMapTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    public HexaUnit? Unit { get; set; }

    /// <summary>Where the way ends: on the first enemy, if one stands on it.</summary>
    public HexLocation DestPosition { get; set; }

    /// <summary>Where the player pointed. For listeners of the message.</summary>
    public HexLocation InputPosition { get; set; }
}

public abstract class PortalTask<TRequest, TResponse>
    : StrategyMapTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    public long EchelonEntityId { get; set; }
}
