<div w-class="console">
    {{for i, run of it2.list}}
    <div w-did="{{i}}" w-class="run">
        <span w-class="line">» {{run[0]}}</span>
        <span w-class="line result">» {{run[1]}}</span>
    </div>
    {{end}}
    <div w-class="entry">
        <span w-class="line">»</span>
        <input id="code" w-class="input" />
        <zu_common-control_panel-component-button-button title="clear" func="{{it2.clear}}"></zu_common-control_panel-component-button-button>
        <zu_common-control_panel-component-button-button title="Run" func="{{it2.click}}"></zu_common-control_panel-component-button-button>
    </div>
</div>
