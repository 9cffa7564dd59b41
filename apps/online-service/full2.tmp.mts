/*
 * Runs the online service with its data on a small mounted disk, fills that disk, and prints how
 * the service answers, stops and starts again. It signs in and reserves an upload while there is
 * still room, then tries calls on the full disk, after space is freed, and across restarts. It
 * judges nothing itself: the printed lines are there to be read. It has to run from the
 * repository's root, since the path of the service is relative, and with the right to mount. At
 * the end the disk is unmounted and removed, also after an error.
 */
import { mkdirSync, writeFileSync, rmSync, statfsSync, readdirSync, truncateSync } from 'node:fs'
import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
const kind=process.argv[2]
const F='/tmp/fulldisk-rt'
mkdirSync(F,{recursive:true})
// With "tmpfs" the disk is 40 MiB of memory. With anything else it is an ext4 image of 60 MB,
// where "-m 0" keeps no blocks back for root, so that the disk can really be filled.
if(kind==='tmpfs') execFileSync('mount',['-t','tmpfs','-o','size=40m','tmpfs',F])
else { writeFileSync('/tmp/fd.img',''); truncateSync('/tmp/fd.img',60e6); execFileSync('mkfs.ext4',['-q','-m','0','/tmp/fd.img']); execFileSync('mount',['-o','loop','/tmp/fd.img',F]) }
/**
 * Each loop ends only when a write throws. Pieces of 1 MiB take most of the room, then 4 KiB and
 * single bytes take what the larger ones could not.
 */
const fill=()=>{ for(const n of [1<<20,4096,1]) try{for(let i=0;;i++) writeFileSync(`${F}/filler`,Buffer.alloc(n),{flag:'a'})}catch{} }
const free=()=>{rmSync(F+'/filler',{force:true})}
/**
 * Because of `exec` the service takes the shell's place, so signals and the exit code are its own.
 * The first output arrives as one value and holds the address; an exit arrives as two, code and
 * signal, so an exit with code 1 reads "ENDED 1,".
 */
const start=async(...more)=>{ const p=spawn('bash',['-c',`exec ${process.execPath} apps/online-service/src/main.ts --data ${F}/d ${more.join(' ')} 2>>${F}/log`],{stdio:['ignore','pipe','inherit'],env:{...process.env,VELLORA_DEMO_PASSWORD:'a demo password'}}); const ended=once(p,'exit'); const x=await Promise.race([once(p.stdout,'data'),ended]); return {p,ended,address: x.length===1?JSON.parse(String(x[0])).address:'ENDED '+x} }
let token=''
/**
 * Never throws: a failed request comes back as text, so the run goes on. The token is read at each
 * call and sent once it is set. An empty `a` lets `p` be a whole address.
 */
const call=async(a,m,p,j?,b?)=>{ try{const r=await fetch(a+p,{method:m,...(j&&{body:JSON.stringify(j)}),...(b&&{body:b}),headers:{'content-type':'application/json',...(token&&{authorization:'Bearer '+token})}});return r.status+' '+(await r.text()).slice(0,150)}catch(e){return 'FAILED '+e+' '+e.cause} }
try {
 let s=await start('--demo'); console.log(s.address)
 const a=s.address
 token=JSON.parse((await (await fetch(a+'/sessions',{method:'POST',body:JSON.stringify({login:'noa',password:'a demo password',computerName:'x'}),headers:{'content-type':'application/json'}})).text())).token
 const home=JSON.parse(await (await fetch(a+'/home',{headers:{authorization:'Bearer '+token}})).text()); const pageId=home.pages[0].id
 const lib=JSON.parse(await (await fetch(a+`/pages/${pageId}/library`,{headers:{authorization:'Bearer '+token}})).text())
 // Reserved before the disk is filled, so that there is a link to send 8 MB to when no room is
 // left.
 const resv=await fetch(a+`/pages/${pageId}/assets`,{method:'POST',body:JSON.stringify({folderId:lib.folders[0].id,name:'x.mp4',type:'video',size:8e6}),headers:{'content-type':'application/json',authorization:'Bearer '+token}}); const rv=JSON.parse(await resv.text()); console.log('reserve',resv.status,JSON.stringify(rv).slice(0,200))
 fill(); console.log('free',statfsSync(F).bavail)
 for(let i=0;i<3;i++) console.log('page',await call(a,'POST','/pages',{name:'P'+i,colour:'#5b3fd9',timeZone:'Europe/London'}))
 console.log('signup',await call(a,'POST','/users',{username:'bob',email:'bob@example.com',password:'a long password',invitationToken:null}))
 console.log('home',(await call(a,'GET','/home')).slice(0,40))
 // The link is taken from whichever of the two places in the answer has it.
 const put=rv.parts?.[0]?.url ?? rv.upload?.parts?.[0]?.url
 console.log('put',await call('','PUT',put,undefined,Buffer.alloc(8e6,1)))
 await new Promise(r=>setTimeout(r,6000))
 // Prints null while the service still runs, and its exit code if it ended during the wait.
 console.log('alive',s.p.exitCode)
 free()
 // The same link is used again, to see whether an upload tried on the full disk can be repeated
 // once there is room.
 console.log('put again',await call('','PUT',put,undefined,Buffer.alloc(8e6,1)))
 console.log('page',await call(a,'POST','/pages',{name:'After',colour:'#5b3fd9',timeZone:'Europe/London'}))
 // Filled again before the signal, so that the service has to shut down without room to write.
 fill(); s.p.kill('SIGTERM'); console.log('stop on full',await s.ended)
 s=await start(); console.log('restart on full',s.address)
 // Only a service that gave its address can be asked and stopped; otherwise the text starts with
 // "ENDED".
 if(s.address.startsWith('http')) {console.log('home',(await call(s.address,'GET','/pages')).slice(0,400)); s.p.kill(); await s.ended}
 // An unused data folder on the full disk shows what a very first start does there. Its exit is
 // awaited, so the run goes on only once that process has ended.
 const t=await (async()=>{const p=spawn(process.execPath,['apps/online-service/src/main.ts','--data',F+'/new'],{stdio:'inherit'});return once(p,'exit')})(); console.log('fresh start on full',t)
 free(); 
 s=await start(); console.log('restart',s.address,(await call(s.address,'GET','/pages')).slice(0,900)); s.p.kill(); await s.ended
 // The log lies on the mounted disk, so it has to be printed before the clean-up below. Each line
 // is cut to 160 characters.
 console.log(execFileSync('cut',['-c1-160',F+'/log']).toString())
} finally { execFileSync('umount',['-l',F]); rmSync(F,{recursive:true}); rmSync('/tmp/fd.img',{force:true}) }
