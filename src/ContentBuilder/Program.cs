using Zorv.ContentBuilder;

return Portraits.Sheet(args[0]);
