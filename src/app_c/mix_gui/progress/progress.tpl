<div w-class="panel">
    <img src="tb_jianzao" w-class="icon" />
    <div w-class="column">
        <div w-class="head">
            <div w-class="title"><span w-class="text">{{it.title}}</span></div>
            <div w-class="status">
                {{for i, part of it.text || []}}
                <span w-class="{{i % 2 ? 'text' : 'text count'}}">{{part}}</span>
                {{end}}
            </div>
        </div>
        <div w-class="bar">
            <div w-class="filled" style="width: {{306 * it.progressWidth || 1}}px;"><div w-class="fill"></div></div>
        </div>
    </div>
</div>
